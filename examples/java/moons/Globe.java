package moons;

import static com.corvane.android.sdk.zel.render.QETextureProperty.*;

import android.graphics.Bitmap;
import android.graphics.RectF;
import com.corvane.android.sdk.zel.animation.QEAnimation;
import com.corvane.android.sdk.zel.animation.QEAnimationFactory;
import com.corvane.android.sdk.zel.animation.QEQuaternionAnimation;
import com.corvane.android.sdk.zel.base.QEQenxQuaternion;
import com.corvane.android.sdk.zel.base.QEVector2f;
import com.corvane.android.sdk.zel.render.QEBitmapTexture2DProperty;
import com.corvane.android.sdk.zel.render.QECullFaceProperty;
import com.corvane.android.sdk.zel.render.QEGeometry;
import com.corvane.android.sdk.zel.render.QEMaterial;
import com.corvane.android.sdk.zel.render.QERenderTarget;
import com.corvane.android.sdk.zel.render.QERenderTargetToTexture;
import com.corvane.android.sdk.zel.render.QEShaderProgramProperty;
import com.corvane.android.sdk.zel.render.QEShaderProperty;
import com.corvane.android.sdk.zel.render.QEStringShaderProperty;
import com.corvane.android.sdk.zel.render.QETexture2DAttachmentProperty;
import com.corvane.android.sdk.zel.vi.QEGeometryGeneratorFactory;
import com.corvane.android.sdk.zel.vi.QELayer;
import com.corvane.android.sdk.zel.vi.QELayerCamera;
import com.corvane.android.sdk.zel.vi.QELayerImage;
import com.corvane.android.sdk.zel.vi.QESurface;

/**
 * A lit sphere that turns before a camera layer of its own. The camera draws into a texture, and this layer shows
 * that like any picture, so that transitions and filters take it along.
 */
final class Globe extends QELayerImage {
    /** A camera draws the materials of its technic and no others, so the two cameras do not see each other's things. */
    private static final String TECHNIC = "globe";

    private static final String VERTEX_SHADER = """
            attribute vec3 QEPositions;
            attribute vec2 QETextureCoords;
            uniform mat4 QEWorldViewProjection;
            uniform mat4 QEWorld;
            varying vec3 normal, east, north;
            varying vec2 at;
            void main() {
                normal = (QEWorld * vec4(QEPositions, 0.0)).xyz;
                east = cross(QEWorld[1].xyz, normal);
                north = cross(normal, east);
                at = QETextureCoords;
                gl_Position = QEWorldViewProjection * vec4(QEPositions, 1.0);
            }""";

    /** Sunlight on ground that is higher where it is brighter, and the planet's light along the dark edge. */
    private static final String FRAGMENT_SHADER = """
            precision highp float;
            uniform sampler2D QETexture;
            varying vec3 normal, east, north;
            varying vec2 at;
            const vec3 SUN = vec3(-0.66, 0.46, 0.59);
            void main() {
                vec3 ground = texture2D(QETexture, at).rgb;
                vec3 slope = east * (texture2D(QETexture, at + vec2(0.001, 0.0)).r - ground.r)
                        + north * (texture2D(QETexture, at - vec2(0.0, 0.002)).r - ground.r);
                float sunlight = max(dot(normalize(normal - 3.0 * slope), SUN), 0.0);
                float rim = pow(1.0 - clamp(normal.z, 0.0, 1.0), 3.0) * (1.0 - sunlight);
                vec3 light = vec3(0.07, 0.12, 0.28) + vec3(0.96, 0.9, 0.76) * pow(sunlight, 0.8);
                gl_FragColor = vec4(ground * light + rim * vec3(0.2, 0.4, 0.7), 1.0);
            }""";

    private final QELayer studio = new QELayer();
    private final QELayerImage sphere = new QELayerImage();
    private final QEBitmapTexture2DProperty ground =
            new QEBitmapTexture2DProperty(TEXTURE_WRAP_REPEAT, TEXTURE_WRAP_CLAMP_TO_EDGE);

    Globe(int size) {
        QETexture2DAttachmentProperty picture = new QETexture2DAttachmentProperty(false, INTERNAL_FORMAT_RGBA,
                DATA_FORMAT_RGBA, DATA_TYPE_UNSIGNED_BYTE, TEXTURE_FILTER_LINEAR, TEXTURE_FILTER_LINEAR,
                TEXTURE_WRAP_CLAMP_TO_EDGE, TEXTURE_WRAP_CLAMP_TO_EDGE);
        setTexture(picture);
        setSize(size, size);
        setContentRect(new RectF(0, 1, 1, 0)); // what a camera draws has its bottom row first

        sphere.setGeometryGenerator(QEGeometryGeneratorFactory.createStaticGeometryGenerator(unitSphere()));
        sphere.setColor(0); // nothing for the default camera
        sphere.addMaterial(sunlit(ground));
        QELayer axis = new QELayer();
        axis.setRotation(0.2f, 0, 0.18f);
        axis.addL(sphere);
        studio.addL(axis);
        studio.addL(camera(picture, 2 * size)); // twice as fine, for a smooth edge
    }

    /** The map is by longitude and latitude. */
    void setUp(Bitmap map, QESurface surface) {
        ground.setBitmap(map, false);
        surface.getRoot().addL(studio);
        sphere.setRotationY(0);
    }

    /** A rotation takes the shortest way from one key frame to the next, so a whole turn needs several. */
    void spin() {
        QEQuaternionAnimation spin = QEAnimationFactory.createRotationAnimation();
        for (float share = 0; share <= 1; share += 0.25f)
            spin.addKeyFrame(share, QEQenxQuaternion.createRotationY(share * 2 * (float) Math.PI));
        spin.setDuration(20_000);
        spin.setRepeatCount(QEAnimation.REPEAT_ENDLESSLY);
        sphere.addAnimation(spin);
    }

    /** Removing a layer ends the animations below it, and the surface comes to rest. */
    void takeDown() {
        studio.getParent().removeL(studio);
    }

    private static QEMaterial sunlit(QEBitmapTexture2DProperty ground) {
        QEMaterial material = new QEMaterial();
        material.setTechnicName(TECHNIC);
        material.setProgramProperty(new QEShaderProgramProperty(
                new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_VERTEX, VERTEX_SHADER),
                new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_FRAGMENT, FRAGMENT_SHADER)));
        material.setProperty("QETexture", ground);
        QECullFaceProperty withoutFarSide = new QECullFaceProperty(); // enough for a sphere: no depth buffer
        withoutFarSide.setFaceCullingEnabled(true);
        material.setProperty("culling", withoutFarSide);
        return material;
    }

    private static QELayerCamera camera(QETexture2DAttachmentProperty picture, int pixels) {
        QERenderTarget target = new QERenderTargetToTexture();
        target.setSize(pixels, pixels);
        target.attachTexture2D(QERenderTarget.ATTACHMENT_POINT_COLOR_0, picture, 0);

        QELayerCamera camera = new QELayerCamera();
        camera.setRenderTarget(target);
        camera.setViewport(new QEVector2f(0, 0), new QEVector2f(pixels, pixels));
        camera.setClearColor(0);
        camera.setPriority(1); // before the default camera, which shows the result
        camera.setTechnicName(TECHNIC);
        camera.setPosition(0, 0, 6);
        camera.setFovY(0.34f);
        return camera;
    }

    private static QEGeometry unitSphere() {
        return new Grid(96, 48)
                .with("QEPositions", Artwork::pointOnSphere)
                .with("QETextureCoords", (u, v) -> new double[] {u, v})
                .toGeometry();
    }
}
