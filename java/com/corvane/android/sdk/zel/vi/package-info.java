/**
 * The engine's start, its surfaces, and the layers that they show: begin here.
 *
 * <p>A {@link QEContext} starts the engine and gives a {@link QESurface} its window. Below the surface's root the
 * application builds a tree of {@link QELayer}s: {@link QELayerImage} for colours and pictures, {@link QELayerText},
 * {@link QELayerCanvas} for drawing of its own, {@link QELayerCamera} and {@link QELayerSkeleton} for 3D. From then on
 * it only sets values; the surface draws when something has changed.
 *
 * <pre>{@code
 * Looper.prepareMainLooper();
 * QEContext context = new QEContext(new Application());
 * QESurfaceConfiguration configuration = new QESurfaceConfiguration();
 * QESurface surface = new QESurface(new QEVector2f(480, 320), configuration);
 * surface.getDefaultCamera().setClearColor(0xFFFFFFFF);
 * QELayerText hello = new QELayerText(new RectF(20, 20, 460, 80));
 * hello.setText("Hello");
 * hello.setTextSize(48);
 * surface.getRoot().addL(hello);
 * context.attachToNativeWindow(surface, new Surface(480, 320), configuration);
 * surface.setSize(surface.getSize()); // drawing begins here
 * Looper.loop();
 * }</pre>
 *
 * <p>Any layer takes a shape from {@link QEGeometryGeneratorFactory}, clips its children to it, and sends its picture
 * through a {@link QEFilter}. {@link QESceneImporter} reads scene files. Where a listener exists with and without
 * "Base" in its name, extend the one without.
 */
package com.corvane.android.sdk.zel.vi;
