#pragma once

// The named colours as 0xAARRGGBB, one X(name, value) each.

// clang-format off
#define MIRATH_NAMED_COLORS(X) \
    X(transparent, 0x00000000) X(aliceblue, 0xFFF0F8FF) X(antiquewhite, 0xFFFAEBD7) X(aqua, 0xFF00FFFF) \
    X(aquamarine, 0xFF7FFFD4) X(azure, 0xFFF0FFFF) X(beige, 0xFFF5F5DC) X(bisque, 0xFFFFE4C4) \
    X(black, 0xFF000000) X(blanchedalmond, 0xFFFFEBCD) X(blue, 0xFF0000FF) X(blueviolet, 0xFF8A2BE2) \
    X(brown, 0xFFA52A2A) X(burlywood, 0xFFDEB887) X(cadetblue, 0xFF5F9EA0) X(chartreuse, 0xFF7FFF00) \
    X(chocolate, 0xFFD2691E) X(coral, 0xFFFF7F50) X(cornflowerblue, 0xFF6495ED) X(cornsilk, 0xFFFFF8DC) \
    X(crimson, 0xFFDC143C) X(cyan, 0xFF00FFFF) X(darkblue, 0xFF00008B) X(darkcyan, 0xFF008B8B) \
    X(darkgoldenrod, 0xFFB8860B) X(darkgray, 0xFFA9A9A9) X(darkgreen, 0xFF006400) X(darkgrey, 0xFFA9A9A9) \
    X(darkkhaki, 0xFFBDB76B) X(darkmagenta, 0xFF8B008B) X(darkolivegreen, 0xFF556B2F) \
    X(darkorange, 0xFFFF8C00) X(darkorchid, 0xFF9932CC) X(darkred, 0xFF8B0000) X(darksalmon, 0xFFE9967A) \
    X(darkseagreen, 0xFF8FBC8F) X(darkslateblue, 0xFF483D8B) X(darkslategray, 0xFF2F4F4F) \
    X(darkslategrey, 0xFF2F4F4F) X(darkturquoise, 0xFF00CED1) X(darkviolet, 0xFF9400D3) \
    X(deeppink, 0xFFFF1493) X(deepskyblue, 0xFF00BFFF) X(dimgray, 0xFF696969) X(dimgrey, 0xFF696969) \
    X(dodgerblue, 0xFF1E90FF) X(firebrick, 0xFFB22222) X(floralwhite, 0xFFFFFAF0) \
    X(forestgreen, 0xFF228B22) X(gainsboro, 0xFFDCDCDC) X(ghostwhite, 0xFFF8F8FF) X(gold, 0xFFFFD700) \
    X(goldenrod, 0xFFDAA520) X(gray, 0xFF808080) X(grey, 0xFF808080) X(green, 0xFF008000) \
    X(greenyellow, 0xFFADFF2F) X(honeydew, 0xFFF0FFF0) X(hotpink, 0xFFFF69B4) X(indianred, 0xFFCD5C5C) \
    X(indigo, 0xFF4B0082) X(ivory, 0xFFFFFFF0) X(khaki, 0xFFF0E68C) X(lavender, 0xFFE6E6FA) \
    X(lavenderblush, 0xFFFFF0F5) X(lawngreen, 0xFF7CFC00) X(lemonchiffon, 0xFFFFFACD) \
    X(lightblue, 0xFFADD8E6) X(lightcoral, 0xFFF08080) X(lightcyan, 0xFFE0FFFF) \
    X(lightgoldenrodyellow, 0xFFFAFAD2) X(lightgray, 0xFFD3D3D3) X(lightgreen, 0xFF90EE90) \
    X(lightgrey, 0xFFD3D3D3) X(lightpink, 0xFFFFB6C1) X(lightsalmon, 0xFFFFA07A) \
    X(lightseagreen, 0xFF20B2AA) X(lightskyblue, 0xFF87CEFA) X(lightslategray, 0xFF778899) \
    X(lightslategrey, 0xFF778899) X(lightsteelblue, 0xFFB0C4DE) X(lightyellow, 0xFFFFFFE0) \
    X(lime, 0xFF00FF00) X(limegreen, 0xFF32CD32) X(linen, 0xFFFAF0E6) X(magenta, 0xFFFF00FF) \
    X(maroon, 0xFF800000) X(mediumaquamarine, 0xFF66CDAA) X(mediumblue, 0xFF0000CD) \
    X(mediumorchid, 0xFFBA55D3) X(mediumpurple, 0xFF9370DB) X(mediumseagreen, 0xFF3CB371) \
    X(mediumslateblue, 0xFF7B68EE) X(mediumspringgreen, 0xFF00FA9A) X(mediumturquoise, 0xFF48D1CC) \
    X(mediumvioletred, 0xFFC71585) X(midnightblue, 0xFF191970) X(mintcream, 0xFFF5FFFA) \
    X(mistyrose, 0xFFFFE4E1) X(moccasin, 0xFFFFE4B5) X(navajowhite, 0xFFFFDEAD) X(navy, 0xFF000080) \
    X(oldlace, 0xFFFDF5E6) X(olive, 0xFF808000) X(olivedrab, 0xFF6B8E23) X(orange, 0xFFFFA500) \
    X(orangered, 0xFFFF4500) X(orchid, 0xFFDA70D6) X(palegoldenrod, 0xFFEEE8AA) X(palegreen, 0xFF98FB98) \
    X(paleturquoise, 0xFFAFEEEE) X(palevioletred, 0xFFDB7093) X(papayawhip, 0xFFFFEFD5) \
    X(peachpuff, 0xFFFFDAB9) X(peru, 0xFFCD853F) X(pink, 0xFFFFC0CB) X(plum, 0xFFDDA0DD) \
    X(powderblue, 0xFFB0E0E6) X(purple, 0xFF800080) X(red, 0xFFFF0000) X(rosybrown, 0xFFBC8F8F) \
    X(royalblue, 0xFF4169E1) X(saddlebrown, 0xFF8B4513) X(salmon, 0xFFFA8072) X(sandybrown, 0xFFF4A460) \
    X(seagreen, 0xFF2E8B57) X(seashell, 0xFFFFF5EE) X(sienna, 0xFFA0522D) X(silver, 0xFFC0C0C0) \
    X(skyblue, 0xFF87CEEB) X(slateblue, 0xFF6A5ACD) X(slategray, 0xFF708090) X(slategrey, 0xFF708090) \
    X(snow, 0xFFFFFAFA) X(springgreen, 0xFF00FF7F) X(steelblue, 0xFF4682B4) X(tan, 0xFFD2B48C) \
    X(teal, 0xFF008080) X(thistle, 0xFFD8BFD8) X(tomato, 0xFFFF6347) X(turquoise, 0xFF40E0D0) \
    X(violet, 0xFFEE82EE) X(wheat, 0xFFF5DEB3) X(white, 0xFFFFFFFF) X(whitesmoke, 0xFFF5F5F5) \
    X(yellow, 0xFFFFFF00) X(yellowgreen, 0xFF9ACD32)
// clang-format on
