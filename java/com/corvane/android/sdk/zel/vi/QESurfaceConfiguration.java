package com.corvane.android.sdk.zel.vi;

/** What a surface and its window are made with. It is read when it is passed; later changes do nothing. */
public class QESurfaceConfiguration {
    /** Bits of red in the window; at first 8. */
    public int mRedSize = 8;
    /** Bits of green in the window; at first 8. */
    public int mGreenSize = 8;
    /** Bits of blue in the window; at first 8. */
    public int mBlueSize = 8;
    /** Bits of alpha in the window; at first 8. */
    public int mAlphaSize = 8;
    /** Bits of the depth buffer; at first 16. */
    public int mDepthSize = 16;
    /** Bits of the stencil buffer; at first 8. With 0, layers do not clip their children. */
    public int mStencilSize = 8;
    /** 1 for multisampling; at first 0. */
    public int mSampleBuffers = 0;
    /** Samples for each pixel, with multisampling; at first 0. */
    public int mSamples = 0;
    /** Threads for {@link QESurface#enqueueTexture}; at first 0. A negative number counts as 0, one above 16 as 16. */
    public int mBackgroundThreadCount = 0;
    /** Whether a thread of its own draws, as at first; otherwise the UI thread does. */
    public boolean mSeparateThreads = true;
    /** Whether the part of the window that a partial update draws is marked; at first not. */
    public boolean mDirtyBoxVisualization = false;
    /** Whether the drawing surface is made anew when the window's size changes; at first it is. */
    public boolean mRecreateSurfaceOnSizeChange = true;
    /**
     * Whether the frames of a render thread are paced by the application's calls of {@link QESurface#onVsync}, and
     * without those by nothing. That is so at first. Otherwise, and always without a render thread,
     * {@link QESurface#setFpsLimit} paces them.
     */
    public boolean mVSync = true;
    /** Whether layers clip their children to upright rectangles, without the stencil buffer; at first not. */
    public boolean mSimpleClipping = false;

    /** With the defaults. */
    public QESurfaceConfiguration() {}
}
