#pragma once

// Which OpenGL ES library the process uses: version 3 when there is one, else version 2, unless the
// application decided otherwise before the first context. Any thread may ask.

namespace Mirath::GraphicsEngine {

enum GLESLoadStrategy : int { GLESLoadAutomatic = 0, GLESLoadVersion2 = 1, GLESLoadVersion3 = 2 };
enum GLESVersion : int { GLESNotLoaded = 0, GLESVersion2 = 1, GLESVersion3 = 2 };

// Called by every context; only the first successful call opens a library.
void loadLibrary();

void setLoadStrategy(int strategy);
[[nodiscard]] int getLoadStrategy();

// Set from the file that was opened, later corrected by what the driver reports.
void setLoadedVersion(int version);
[[nodiscard]] int getLoadedVersion();

} // namespace Mirath::GraphicsEngine
