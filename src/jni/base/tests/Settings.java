import com.corvane.android.sdk.zel.base.QEConfiguration;
import java.util.stream.IntStream;
import testing.Check;

final class Settings {
    static void versionIsTold() {
        Check.equal(33619969, QEConfiguration.getJniVersion());
        int build = QEConfiguration.getVersionInformation(3);
        Check.equal(new int[] {0, 2, 1, 4, build, 0},
                IntStream.rangeClosed(-1, 4).map(QEConfiguration::getVersionInformation).toArray());
        String banner = QEConfiguration.getVersionString();
        Check.that(QEConfiguration.getBuildDate().matches("\\d\\d\\.\\d\\d\\.\\d{4}")
                && banner.matches("Zel version 2.1.4 Build type: Release Build date: " + QEConfiguration.getBuildDate()
                        + " Build number: " + build + " Core commit hash: \\p{XDigit}{40}"
                        + " Plexkit commit hash: \\p{XDigit}{40}"), banner);
    }

    static void beforeLoading() {
        QEConfiguration.setDebugInfoEnabled(true);
        Check.that(QEConfiguration.isDebugInfoEnabled() && !QEConfiguration.isSystraceEnabled(), "debug only");
        QEConfiguration.setDebugInfoEnabled(false);
        QEConfiguration.setSystraceEnabled(true);
        Check.that(!QEConfiguration.isDebugInfoEnabled() && QEConfiguration.isSystraceEnabled(), "trace only");
        for (int code : new int[] {1, 5, 2, -1}) {
            QEConfiguration.setGLESVersion(code);
            Check.equal(code == 1 || code == 2 ? code : 0, QEConfiguration.getGLESVersion(true));
            Check.equal(0, QEConfiguration.getGLESVersion(false));
        }
    }

    static void afterLoading() {
        Check.equal(QEConfiguration.GLES_3, QEConfiguration.getGLESVersion(false));
        Check.fails(RuntimeException.class, null, () -> QEConfiguration.setGLESVersion(QEConfiguration.GLES_2));
        Check.equal(QEConfiguration.GLES_AUTOMATIC, QEConfiguration.getGLESVersion(true));
    }
}
