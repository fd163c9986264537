import com.corvane.android.sdk.zel.base.*;
import testing.Check;

/** An application as the plain java command starts it: with zel.jar and libZel.so, and without a looper. */
final class Launch {
    public static void main(String[] arguments) throws Exception {
        Sources.assetsAreTheFilesOfAFolder();
        Settings.versionIsTold();
        Check.that(QEQenxMatrix4f.isIdentity(QEQenxMatrix4f.createRotation(new QEQuaternion())), "it calculates");

        QERegistrator registrator = new QERegistrator();
        registrator.delete();
        Check.fails(NullPointerException.class, "Object is null", () -> registrator.Deregister(8));
    }
}
