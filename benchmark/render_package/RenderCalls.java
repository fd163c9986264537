import com.corvane.android.sdk.zel.render.QEBuffer;
import com.corvane.android.sdk.zel.render.QEMaterial;
import com.corvane.android.sdk.zel.render.QEMatrixfProperty;
import com.corvane.android.sdk.zel.render.QEVertexBuffer;
import java.nio.FloatBuffer;

/** The Java side of the group "render". */
final class RenderCalls {
    private final QEMaterial material = new QEMaterial();
    private final QEMatrixfProperty matrix = new QEMatrixfProperty(4);
    private final float[] elements = new float[16];
    private final QEVertexBuffer vertices;

    RenderCalls(int vertexCount) {
        material.setProperty("matrix", matrix);
        vertices = new QEVertexBuffer(3, QEBuffer.BUFFER_DATA_TYPE_FLOAT, QEBuffer.BUFFER_USAGE_DYNAMIC_DRAW, vertexCount);
    }

    void setMatrix(int count) {
        for (int i = 0; i < count; i++) {
            elements[3] = i;
            matrix.set(elements);
        }
    }

    /** Ends each proxy at once, so that its whole cost falls into this row. */
    void getProperty(int count) {
        for (int i = 0; i < count; i++) {
            material.getProperty("matrix").delete();
        }
    }

    void rewriteVertices(int count) {
        FloatBuffer floats = vertices.getBuffer().asFloatBuffer();
        for (int i = 0; i < 3 * count; i++) {
            floats.put(i, i);
        }
        vertices.invalidate();
    }
}
