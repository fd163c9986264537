#include "ui/text/typefaces/user_font.h"

#include "core/runtime/exception.h"
#include "core/runtime/java_failure.h"
#include "core/runtime/java_reference.h"
#include "core/system/system_properties.h"

#include <fstream>

namespace Mirath::UIEngine {

namespace {

struct SettingsPaths {
    const char* ofOwner;
    const char* beforeUser;
    const char* afterUser;
};

constexpr SettingsPaths pathsBeforeRelease7{"/data/data/com.android.settings/app_fonts/sans.loc",
                                            "/data/user/", "/com.android.settings/app_fonts/sans.loc"};
constexpr SettingsPaths pathsOfRelease7{"/data/app_fonts/0/sans.loc", "/data/app_fonts/", "/sans.loc"};

// Higher numbers are further profiles of the owner.
constexpr int32_t lastUserWithOwnFont = 99;

std::string readFirstLine(const std::string& path) {
    std::string line;
    std::getline(std::ifstream(path), line);
    return line;
}

// The folder, and after a '#' the name under which the settings show the font.
std::string readFontSetting(const SettingsPaths& paths, int32_t user, const std::string& root) {
    if (user != 0 && user <= lastUserWithOwnFont)
        return readFirstLine(root + paths.beforeUser + std::to_string(user) + paths.afterUser);
    const std::string property = Runtime::getSystemProperty("persist.sys.flipfontpath", "");
    return property.empty() ? readFirstLine(root + paths.ofOwner) : property;
}

} // namespace

int32_t getCurrentUserId() {
    JNIEnv* const env = Runtime::JavaMachine::getEnv();
    if (env == nullptr)
        throw Runtime::NullPointerException("getCurrentUserId, JNIEnv is NULL");
    const Runtime::JavaLocalRef<jclass> manager(env->FindClass("android/app/ActivityManager"));
    if (Runtime::clearJavaFailure(*env))
        return 0;
    const jmethodID getCurrentUser = env->GetStaticMethodID(manager.get(), "getCurrentUser", "()I");
    if (Runtime::clearJavaFailure(*env))
        return 0;
    const jint user = env->CallStaticIntMethod(manager.get(), getCurrentUser);
    return Runtime::clearJavaFailure(*env) ? 0 : user;
}

std::string findUserFontFolder(uint32_t version, int32_t user, const std::string& root) {
    const bool isOld = version < Runtime::makeAndroidVersion(7, 0, 0);
    const std::string setting = readFontSetting(isOld ? pathsBeforeRelease7 : pathsOfRelease7, user, root);
    const std::string folder = setting.substr(0, setting.find('#'));
    return folder == "default" ? "" : folder;
}

} // namespace Mirath::UIEngine
