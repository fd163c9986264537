import android.graphics.Bitmap;
import com.corvane.android.sdk.zel.base.*;
import com.corvane.android.sdk.zel.render.*;
import com.corvane.android.sdk.zel.stage.*;
import java.util.function.IntBinaryOperator;

/** A stage with one camera that clears to black, and what the tests build their pictures from. */
final class Scene implements AutoCloseable {
    static final int BLACK = 0xFF000000;
    static final int RED = 0xFFFF0000;
    static final int GREEN = 0xFF00FF00;
    static final int BLUE = 0xFF0000FF;
    static final int WHITE = 0xFFFFFFFF;

    /** Positions run from 0 to 1 across the window, and fragment shaders get them as place. */
    static final String VERTEX_SOURCE = "attribute vec3 QEPositions; varying vec2 place; void main() {"
            + "place = QEPositions.xy; gl_Position = vec4(place * 2.0 - 1.0, QEPositions.z, 1.0); }";

    final int width;
    final int height;
    final QEStage stage;

    Scene(int width, int height) {
        this(width, height, null);
    }

    Scene(int width, int height, QERenderDataProvider provider) {
        this.width = width;
        this.height = height;
        stage = new QEStage(width, height, provider);
        stage.addCamera(camera(width, height));
    }

    @Override
    public void close() {
        stage.delete();
    }

    /** Draws; x and y count from the bottom left. */
    void expect(int tolerance, IntBinaryOperator colorAt) {
        int[] picture = new int[width * height];
        for (int i = 0; i < picture.length; ++i) {
            picture[i] = colorAt.applyAsInt(i % width, i / width);
        }
        stage.expect(picture, tolerance);
    }

    void expect(IntBinaryOperator colorAt) {
        expect(0, colorAt);
    }

    void expect(int color) {
        expect((x, y) -> color);
    }

    /** Covers the window with the material, in place of everything else. */
    QEMaterial show(QEMaterial material) {
        stage.removeAll();
        stage.add(strip(0, 1, 0), material);
        return material;
    }

    static QECamera camera(int width, int height) {
        QECamera camera = new QECamera();
        camera.setViewport(new QEVector2f(0, 0), new QEVector2f(width, height));
        camera.setClearColor(BLACK);
        return camera;
    }

    static QEVertexBuffer vertices(int components, float... values) {
        QEVertexBuffer buffer = new QEVertexBuffer(components, QEBuffer.BUFFER_DATA_TYPE_FLOAT,
                QEBuffer.BUFFER_USAGE_DYNAMIC_DRAW, values.length / components);
        buffer.getBuffer().asFloatBuffer().put(values);
        return buffer;
    }

    /** As high as the window; its front runs counter-clockwise. */
    static QEGeometry strip(float left, float right, float z) {
        QEGeometry geometry = new QEGeometry(QEGeometry.PRIMITIVE_TYPE_TRIANGLE_STRIP);
        geometry.addBuffer(QERenderModuleConstants.PROPERTY_NAME_POSITIONS,
                vertices(3, left, 0, z, right, 0, z, left, 1, z, right, 1, z));
        return geometry;
    }

    static String fragmentSource(String declarations, String color) {
        return "#extension GL_OES_EGL_image_external : enable\nprecision highp float; varying vec2 place;"
                + declarations + "void main() { gl_FragColor = " + color + "; }";
    }

    static QEMaterial material(QEShaderProperty vertex, QEShaderProperty fragment) {
        QEMaterial material = new QEMaterial();
        material.setTechnicName("default");
        material.setProgramProperty(new QEShaderProgramProperty(vertex, fragment));
        return material;
    }

    static QEMaterial material(String vertexSource, String declarations, String color) {
        return material(new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_VERTEX, vertexSource),
                new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_FRAGMENT, fragmentSource(declarations, color)));
    }

    static QEMaterial material(String declarations, String color) {
        return material(VERTEX_SOURCE, declarations, color);
    }

    static QEMaterial plain(int color) {
        QEMaterial material = material("uniform vec4 color;", "color / 255.0");
        material.setProperty("color",
                new QEVectorfProperty(new QEVector4f(color >> 16 & 255, color >> 8 & 255, color & 255, color >>> 24)));
        return material;
    }

    /** Shows the texture's first row at the bottom. */
    static QEMaterial textured(String sampler, QEProperty texture) {
        QEMaterial material = material("uniform " + sampler + " picture;", "texture2D(picture, place)");
        material.setProperty("picture", texture);
        return material;
    }

    static QETexture2DAttachmentProperty attachment() {
        return new QETexture2DAttachmentProperty(false, QETextureProperty.INTERNAL_FORMAT_RGBA,
                QETextureProperty.DATA_FORMAT_RGBA, QETextureProperty.DATA_TYPE_UNSIGNED_BYTE, 0, 0, 2, 2);
    }

    /** An opaque colour that differs for every pixel of every small picture. */
    static int pattern(int picture, int x, int y) {
        return BLACK | (picture * 37 & 255) << 16 | (x * 19 + 3 & 255) << 8 | (y * 23 + 5 & 255);
    }

    static Bitmap bitmap(int picture, int width, int height) {
        Bitmap bitmap = Bitmap.createBitmap(width, height, Bitmap.Config.ARGB_8888);
        for (int i = 0; i < width * height; ++i) {
            bitmap.setPixel(i % width, i / width, pattern(picture, i % width, i / width));
        }
        return bitmap;
    }
}
