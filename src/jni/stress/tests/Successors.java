import android.graphics.Bitmap;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.vi.*;
import java.util.Arrays;
import testing.Check;
import testing.Screen;

/** One surface after the other shows the same layers, as when a device is turned again and again. */
final class Successors {
    private static final int SIZE = 16;
    private static final int GREEN = 0xFF00FF00;

    static void leaveNothingBehind() throws Exception {
        QELayer group = null;
        int[] green = new int[SIZE * SIZE];
        Arrays.fill(green, GREEN);
        String afterTen = null;
        for (int turn = 1; turn <= 200; turn++) {
            try (Screen screen = new Screen(SIZE, SIZE, Screen.configuration(turn % 2 == 0))) {
                group = turn == 1 ? makeGroup() : group;
                screen.root.addL(group);
                Check.that(Arrays.equals(green, screen.draw()), "surface " + turn + " shows it");
                if (turn == 10) {
                    afterTen = Storm.countAtRest(screen::draw);
                } else if (turn == 200) {
                    Check.equal(afterTen, Storm.countAtRest(screen::draw));
                } else {
                    Storm.countGlNames(); // empties the record of calls
                }
            }
        }
    }

    /** The texture is red, for the layer as for its material, and the filter makes it green. */
    private static QELayer makeGroup() {
        Bitmap red = Bitmap.createBitmap(2, 2, Bitmap.Config.ARGB_8888);
        red.eraseColor(0xFFFF0000);
        QEBitmapTexture2DProperty texture = new QEBitmapTexture2DProperty(2, 2);
        texture.setBitmap(red, false);
        QEMaterial material = new QEMaterial();
        material.setProperty("QEProgram", Storm.program("uniform sampler2D own;", "texture2D(own, at)"));
        material.setProperty("own", texture);
        QEFilterPass pass = new QEFilterPass(true);
        pass.setProgramProperty(Storm.program("uniform sampler2D QETexture;", "texture2D(QETexture, at).grba"));
        QEFilter filter = new QEFilter();
        filter.addFilterPass(pass);

        QELayer group = new QELayer();
        group.setSize(SIZE, SIZE);
        group.addFilter(filter);
        for (int x : new int[] {0, SIZE / 2}) {
            QELayerImage image = new QELayerImage();
            image.setPosition(x, 0);
            image.setSize(SIZE / 2, SIZE);
            image.setTexture(texture);
            image.addMaterial(material);
            group.addL(image);
        }
        return group;
    }
}
