/**
 * Meshes, shaders, textures and render states, for what the kinds of layer do not draw by themselves.
 *
 * <p>Nearly everything here is a {@link QEProperty}, which a layer, a {@link QEMaterial} or a filter pass holds under a
 * name. A value or a texture goes to the uniform of that name; a {@link QEShaderProgramProperty} is the program; states
 * such as {@link QEDepthProperty} apply under any name. {@link QERenderModuleConstants} lists the uniforms that the
 * engine fills. An image layer with a shader of its own:
 *
 * <pre>{@code
 * QEFloatProperty red = new QEFloatProperty(0.5f);
 * layer.setProperty("uRed", red);
 * layer.setProgramProperty(new QEShaderProgramProperty(
 *         new QEResourceShaderProperty(QEShaderProperty.SHADER_TYPE_VERTEX, "WorldViewProjection.vert"),
 *         new QEStringShaderProperty(QEShaderProperty.SHADER_TYPE_FRAGMENT,
 *                 "uniform mediump float uRed; void main() { gl_FragColor = vec4(uRed, 0.0, 0.0, 1.0); }")));
 * red.set(1); // the layer follows
 * }</pre>
 *
 * <p>A mesh is a {@link QEGeometry} of {@link QEVertexBuffer}s, whose bytes the application writes in place. Pictures
 * are a {@link QEBitmapTexture2DProperty}, come from a {@link QECompressedTextureFactory}, share a
 * {@link QETextureAtlas}, or are drawn by a camera into a {@link QERenderTargetToTexture}.
 */
package com.corvane.android.sdk.zel.render;
