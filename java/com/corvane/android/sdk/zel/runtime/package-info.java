/** The Java side of the engine's timers. Only the native library calls these classes, so they have no pages. */
package com.corvane.android.sdk.zel.runtime;
