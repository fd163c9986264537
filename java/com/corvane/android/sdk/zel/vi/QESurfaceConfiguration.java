package com.corvane.android.sdk.zel.vi;

/** What a surface and its window are made with. It is read when it is passed; later changes do nothing. */
public class QESurfaceConfiguration {
    /** Bits of red in the window. */
    public int mRedSize = 8;
    /** Bits of green in the window. */
    public int mGreenSize = 8;
    /** Bits of blue in the window. */
    public int mBlueSize = 8;
    /** Bits of alpha in the window. */
    public int mAlphaSize = 8;
    /** Bits of the depth buffer. */
    public int mDepthSize = 16;
    /** Bits of the stencil buffer. With 0, layers do not clip their children. */
    public int mStencilSize = 8;
    /** 1 for multisampling. */
    public int mSampleBuffers = 0;
    /** Samples for each pixel, with multisampling. */
    public int mSamples = 0;
    /** Threads for {@link QESurface#enqueueTexture}. A negative number counts as 0. Above 16 counts as 16. */
    public int mBackgroundThreadCount = 0;
    /** Whether a thread of its own draws; otherwise the UI thread does. */
    public boolean mSeparateThreads = true;
    /** Whether the part of the window that a partial update draws is marked. */
    public boolean mDirtyBoxVisualization = false;
    /** Whether the drawing surface is made anew when the window's size changes. */
    public boolean mRecreateSurfaceOnSizeChange = true;
    /**
     * Whether frames are paced by the application's calls of {@link QESurface#onVsync}, and without those by nothing;
     * otherwise by {@link QESurface#setFpsLimit}.
     */
    public boolean mVSync = true;
    /** Whether layers clip their children to upright rectangles, without the stencil buffer. */
    public boolean mSimpleClipping = false;

    /** With the defaults. */
    public QESurfaceConfiguration() {}
}
