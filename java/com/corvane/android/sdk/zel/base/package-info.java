/**
 * Vectors, matrices and quaternions, the arithmetic on them, and the library's settings.
 *
 * <p>{@link QEVector3f}, {@link QEMatrix4f}, {@link QEQuaternion} and their like are plain Java values, which the
 * library copies whenever it takes or gives one. The static methods of {@link QEQenxMatrix4f} and
 * {@link QEQenxQuaternion} calculate with them, on any thread and without a context. {@link QEConfiguration} switches
 * logging on and tells the version. {@link QEProxy} is the base of every class that stands for a native object.
 */
package com.corvane.android.sdk.zel.base;
