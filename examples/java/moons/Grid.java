package moons;

import com.corvane.android.sdk.zel.render.QEBuffer;
import com.corvane.android.sdk.zel.render.QEGeometry;
import com.corvane.android.sdk.zel.render.QEIndexBuffer;
import com.corvane.android.sdk.zel.render.QEVertexBuffer;
import java.nio.FloatBuffer;
import java.nio.ShortBuffer;

/** A mesh of rows and columns: indices, and a vertex buffer for each attribute that a shader reads. */
final class Grid {
    /** What a vertex holds; u and v run from 0 to 1 across and down the grid. */
    interface Attribute {
        double[] at(double u, double v);
    }

    private final int columns;
    private final int rows;
    private final QEGeometry geometry;

    Grid(int columns, int rows) {
        this.columns = columns;
        this.rows = rows;
        QEIndexBuffer indices = new QEIndexBuffer(
                QEGeometry.PRIMITIVE_TYPE_TRIANGLES, QEBuffer.BUFFER_USAGE_STATIC_DRAW, 6 * columns * rows);
        ShortBuffer corners = indices.getBuffer().asShortBuffer(); // the engine's memory, written in place
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
                for (int corner : new int[] {0, columns + 1, 1, 1, columns + 1, columns + 2})
                    corners.put((short) (row * (columns + 1) + column + corner));
        geometry = new QEGeometry(indices);
    }

    Grid with(String name, Attribute attribute) {
        QEVertexBuffer buffer = new QEVertexBuffer(attribute.at(0, 0).length, QEBuffer.BUFFER_DATA_TYPE_FLOAT,
                QEBuffer.BUFFER_USAGE_STATIC_DRAW, (columns + 1) * (rows + 1));
        FloatBuffer values = buffer.getBuffer().asFloatBuffer();
        for (double row = 0; row <= rows; row++)
            for (double column = 0; column <= columns; column++)
                for (double value : attribute.at(column / columns, row / rows))
                    values.put((float) value);
        geometry.addBuffer(name, buffer);
        return this;
    }

    QEGeometry toGeometry() {
        return geometry;
    }
}
