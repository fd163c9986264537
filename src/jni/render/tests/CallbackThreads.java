import static testing.Check.collectGarbage;
import static testing.Check.that;

import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.stage.*;
import java.util.ArrayList;
import java.util.List;
import java.util.Random;

/** A render thread draws while the UI thread replaces, deletes and forgets what it calls. */
final class CallbackThreads {
    private static final Thread UI_THREAD = Thread.currentThread();

    private CallbackThreads() {}

    /** One letter for each call: create or init, draw, and the end; ! for one on the UI thread. */
    private static final class History {
        final StringBuffer calls = new StringBuffer();
        boolean deleted;

        void add(char call) {
            calls.append(Thread.currentThread() == UI_THREAD ? '!' : call);
        }
    }

    private static QESurfaceRendererBase updater(History history) {
        return new QESurfaceRendererBase() {
            @Override
            public void onCreateTexture(int textureId) {
                history.add('c');
            }

            @Override
            public void onDraw(int textureId) {
                history.add('d');
                Thread.yield();
            }

            @Override
            public void onDestroyTexture() {
                history.add('e');
            }
        };
    }

    private static QERenderInterface renderer(History history) {
        return new QERenderInterface() {
            @Override
            public void init() {
                history.add('c');
            }

            @Override
            public boolean needRedraw() {
                Thread.yield();
                return true;
            }

            @Override
            public void draw() {
                history.add('d');
                QEEngine.clear(Scene.RED);
            }

            @Override
            public void release() {
                history.add('e');
            }
        };
    }

    private static void awaitFrames(QERenderThread thread, int count) {
        for (int end = thread.getFrameCount() + count; thread.getFrameCount() < end; ) {
            Thread.yield();
        }
    }

    static void areReplacedAndDeletedWhileTheyAreDrawn() {
        QETexture2DVideoProperty video = new QETexture2DVideoProperty("");
        QETexture2DAttachmentProperty texture = Scene.attachment();
        QEMaterial material = Scene.material("uniform samplerExternalOES video; uniform sampler2D picture;",
                "texture2D(video, place) + texture2D(picture, place)");
        material.setProperty("video", video);
        material.setProperty("picture", texture);
        QERenderThread thread = new QERenderThread(Scene.camera(8, 8), Scene.strip(0, 1, 0), material, texture);

        List<History> updaters = new ArrayList<>();
        List<History> renderers = new ArrayList<>();
        Random random = new Random(1);
        for (int round = 0; round < 200; ++round) {
            updaters.add(new History());
            renderers.add(new History());
            QESurfaceRendererBase updater = updater(updaters.get(round));
            QERenderInterface renderer = renderer(renderers.get(round));
            video.setUpdater(updater);
            thread.setRenderer(renderer);
            awaitFrames(thread, round % 3);
            if (round % 3 == 2) {
                that(updaters.get(round).calls.indexOf("cd") == 0 && renderers.get(round).calls.indexOf("cd") == 0,
                        "both are drawn");
            }
            if (random.nextBoolean()) {
                updaters.get(round).deleted = true;
                updater.delete();
                renderer.delete();
            }
            if (random.nextInt(4) == 0) {
                video.setUpdater(null);
            }
            if (round % 20 == 0) {
                collectGarbage();
            }
        }
        thread.delete();

        for (History history : updaters) {
            that(history.calls.toString().matches(history.deleted ? "(cd*e?)?" : "(cd*e)?"),
                    "an updater heard " + history.calls);
        }
        // Nothing keeps a renderer here: one that was collected hears no more.
        for (History history : renderers) {
            that(history.calls.toString().matches("(cd*e?)?"), "a renderer heard " + history.calls);
        }
    }
}
