import static testing.Check.equal;
import static testing.Check.that;

import android.content.res.AssetManager;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.stage.*;
import java.io.FileInputStream;
import java.io.IOException;
import java.util.List;

final class Fonts {
    private static final String FOLDER = "/usr/share/fonts/truetype";
    private static final String FILE = "dejavu/DejaVuSans.ttf";

    private Fonts() {}

    static void areFoundAfterEachLoader() throws IOException {
        AssetManager assets = new AssetManager(FOLDER);
        QEFontManagerTTF.loadFontData(assets, FILE, "asset");
        QEFontManagerTTF.loadFontData(new FileInputStream(FOLDER + "/" + FILE), "file");
        QEFontManagerTTF.loadFontDataAsset(assets, FILE);
        for (String name : List.of("asset", "file", FILE)) {
            that(QEEngine.isFontLoaded(name), name);
        }

        QELog log = new QELog();
        QEFontManagerTTF.loadFontData(new AssetManager(QEEngine.getTextureFolder()), "gradient.dds", "no font");
        equal(List.of(false, 1), List.of(QEEngine.isFontLoaded("no font"), log.countLinesWith("\"no font\"")));
        log.delete();
    }
}
