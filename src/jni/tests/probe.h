#pragma once

// A small package of the tests' own, with one of each thing that the real ones have: a handle class, a
// director with its adapter, and an "engine" that holds and calls it. probe.i shows it to Java.

#include "api/base/base.h"
#include "api/base/value_types.h"

#include <jni.h>
#include <string>
#include <vector>

namespace Qenx {

class Token : public Handle {
public:
    Token() = default;
    explicit Token(int id);

    [[nodiscard]] int getId() const;
    [[nodiscard]] int addX(const Vector2i& value) const { return getId() + value.x; }
    [[nodiscard]] Token share() const { return *this; }
    [[nodiscard]] int addId(const Token& other) const { return getId() + other.getId(); }
    [[nodiscard]] static Token getEmpty() { return {}; }
    // Of the tokens that have ended since the last call, in order; negative where that was not on the UI
    // thread.
    [[nodiscard]] static std::vector<int> takeEndedIds();
};

class Callback : public Base {
public:
    ~Callback() override;

    virtual float onFloat(float value) = 0;
    virtual Vector3f onVector(const Vector3f& value) = 0;
    virtual int onSequence(const std::vector<Quaternion>& values, const std::string& text) { return -1; }

    [[nodiscard]] static int getEndedCount();
};

struct Engine {
    // One more holder, and none.
    static void addHolder(Callback& callback);
    static void dropHolders();
    [[nodiscard]] static Callback* getCallback();
    // An orphan answers its argument.
    static float call(float value);

    // A thread that calls until the call-back is an orphan; stopping waits for it and answers its calls.
    static void startCalling();
    static int stopCalling();

    // On a native thread, each of the three in turn with a call of `good` after it. Says what went wrong.
    static std::string callInTurn(Callback& good, Callback& missing, Callback& givesNull, Callback& throwing,
                                  int rounds);
    // Calls both, with a Java exception pending or without.
    static void callBoth(Callback& first, Callback& second, bool withExceptionPending);
    // How often a thousand upcalls with floats allocate or look something up.
    static int countCostOfCalls();

    static void fail(int kind);
};

// Each shape of argument and of result.
struct Echo {
    static Vector3i ints(const Vector3i& value) { return value; }
    static void negate(Vector2f& value, const Vector2f& unused) { value = -value; }
    static std::vector<Matrix2f> matrices(const std::vector<Matrix2f>& values) { return values; }
    static std::vector<Vector2i> intVectors(const std::vector<Vector2i>& values) { return values; }
    static std::vector<float> floats(const std::vector<float>& values) { return values; }
    static std::vector<std::string> texts(const std::vector<std::string>& values) { return values; }
    static std::string text(const std::string& value) { return value; }
    static std::string bytes(const std::vector<int>& values) { return {values.begin(), values.end()}; }
    static std::vector<int> bytesOf(const std::string& text) {
        const std::basic_string_view bytes(reinterpret_cast<const unsigned char*>(text.data()), text.size());
        return {bytes.begin(), bytes.end()};
    }
    static Ray reverse(Ray& ray);
    // "key=id " for each Token in the map.
    static std::string describe(jobject map);
    static jobject createBuffer(long long capacity);
    static std::string describeFormat(jstring name);
};

} // namespace Qenx
