package android.graphics;

import java.awt.AlphaComposite;
import java.awt.Color;
import java.awt.Font;
import java.awt.Graphics2D;
import java.awt.RenderingHints;
import java.awt.Shape;
import java.awt.geom.AffineTransform;
import java.awt.geom.Ellipse2D;
import java.awt.geom.Rectangle2D;
import java.util.ArrayDeque;
import java.util.Deque;

/** Draws on a bitmap. What is drawn stands in the bitmap's pixels at once. */
public class Canvas {
    private final Bitmap bitmap;
    private final Graphics2D graphics;
    private final Deque<State> saved = new ArrayDeque<>();

    private record State(AffineTransform transform, Shape clip) {}

    public Canvas(Bitmap bitmap) {
        this.bitmap = bitmap;
        graphics = bitmap.image().createGraphics();
        graphics.clipRect(0, 0, bitmap.getWidth(), bitmap.getHeight());
    }

    public int getWidth() {
        return bitmap.getWidth();
    }

    public int getHeight() {
        return bitmap.getHeight();
    }

    /** Saves the transformation and the clip; returns the value for restoreToCount. */
    public int save() {
        saved.push(new State(graphics.getTransform(), graphics.getClip()));
        return saved.size();
    }

    public void restore() {
        if (saved.isEmpty())
            throw new IllegalStateException("Underflow in restore - more restores than saves");
        State state = saved.pop();
        graphics.setTransform(state.transform);
        graphics.setClip(state.clip);
    }

    public void restoreToCount(int count) {
        while (saved.size() >= count)
            restore();
    }

    public void translate(float x, float y) {
        graphics.translate(x, y);
    }

    public void scale(float x, float y) {
        graphics.scale(x, y);
    }

    public void rotate(float degrees) {
        graphics.rotate(Math.toRadians(degrees));
    }

    public boolean clipRect(float left, float top, float right, float bottom) {
        graphics.clip(new Rectangle2D.Float(left, top, right - left, bottom - top));
        return !graphics.getClip().getBounds2D().isEmpty();
    }

    /** Fills the clip. */
    public void drawColor(int color) {
        AffineTransform transform = graphics.getTransform();
        graphics.setTransform(new AffineTransform());
        graphics.setColor(new Color(color, true));
        graphics.fillRect(0, 0, getWidth(), getHeight());
        graphics.setTransform(transform);
    }

    public void drawRect(float left, float top, float right, float bottom, Paint paint) {
        fill(new Rectangle2D.Float(left, top, right - left, bottom - top), paint);
    }

    public void drawCircle(float x, float y, float radius, Paint paint) {
        fill(new Ellipse2D.Float(x - radius, y - radius, 2 * radius, 2 * radius), paint);
    }

    /** Draws from the base line at (x, y). */
    public void drawText(String text, float x, float y, Paint paint) {
        use(paint);
        graphics.setFont(new Font(Font.SANS_SERIF, Font.PLAIN, 1).deriveFont(paint.getTextSize()));
        graphics.drawString(text, x, y);
    }

    /** The paint may be null; of its colour only the alpha counts. */
    public void drawBitmap(Bitmap source, float left, float top, Paint paint) {
        float alpha = paint == null ? 1 : (paint.getColor() >>> 24) / 255f;
        graphics.setComposite(AlphaComposite.SrcOver.derive(alpha));
        graphics.drawImage(source.image(), AffineTransform.getTranslateInstance(left, top), null);
        graphics.setComposite(AlphaComposite.SrcOver);
    }

    private void fill(Shape shape, Paint paint) {
        use(paint);
        graphics.fill(shape);
    }

    private void use(Paint paint) {
        graphics.setColor(new Color(paint.getColor(), true));
        graphics.setRenderingHint(RenderingHints.KEY_ANTIALIASING,
            paint.isAntiAlias() ? RenderingHints.VALUE_ANTIALIAS_ON : RenderingHints.VALUE_ANTIALIAS_OFF);
    }
}
