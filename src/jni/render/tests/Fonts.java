import static testing.Check.equal;
import static testing.Check.that;

import android.content.res.AssetManager;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.stage.*;
import java.io.FileInputStream;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.List;

final class Fonts {
    private static final String FOLDER = "/usr/share/fonts/truetype";
    private static final String FILE = "dejavu/DejaVuSans.ttf";

    private Fonts() {}

    /** The shell makes the file, since Java's own names depend on the locale. */
    static void mayHaveAnyName() throws Exception {
        String name = "\ud83d\ude00.ttf";
        Path folder = Files.createTempDirectory("fonts");
        String copy = "cp \"$0\" \"$1/$(printf '\\360\\237\\230\\200').ttf\"";
        equal(0, new ProcessBuilder("sh", "-c", copy, FOLDER + "/" + FILE, folder.toString()).start().waitFor());
        AssetManager assets = new AssetManager(folder.toString());
        assets.open(name).close();
        QEFontManagerTTF.loadFontDataAsset(assets, name);
        that(QEEngine.isFontLoaded(name), name);
        equal(0, new ProcessBuilder("rm", "-r", folder.toString()).start().waitFor());
    }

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
