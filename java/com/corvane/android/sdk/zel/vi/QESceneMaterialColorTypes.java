package com.corvane.android.sdk.zel.vi;

/** The kinds of a material's colours in a scene file, which gives them no meaning. */
public enum QESceneMaterialColorTypes {
    /** Kind 0 of the file. */
    KIND_0,
    /** Kind 1 of the file. */
    KIND_1,
    /** Kind 2 of the file. */
    KIND_2,
}
