%module(directors="1", jniclassname="QEJNI") QEProbeModule
%include "frame.swg"

%{
#include "jni/tests/probe.h"
%}

%feature("director") Qenx::Callback;
PROXY_RESULT(Qenx::Callback *getCallback, QECallback, getJavaObject)

CALLED_IN_FRAMES(int addX, return)

namespace Qenx {

class Token {
public:
    Token(int id);
    int getId() const;
    int addX(const Vector2i& value) const;
    Token share() const;
    int addId(const Token& other) const;
    static Token getEmpty();
    static std::vector<int> takeEndedIds();
};

class Callback {
public:
    Callback();
    virtual ~Callback();
    virtual float onFloat(float value) = 0;
    virtual Vector3f onVector(const Vector3f& value) = 0;
    virtual int onSequence(const std::vector<Quaternion>& values, const std::string& text);
    static int getEndedCount();
};

struct Engine {
    static void addHolder(Callback& callback);
    static void dropHolders();
    static Callback* getCallback();
    static float call(float value);
    static void startCalling();
    static int stopCalling();
    static std::string callInTurn(Callback& good, Callback& missing, Callback& givesNull, Callback& throwing,
                                  int rounds);
    static void callBoth(Callback& first, Callback& second, bool withExceptionPending);
    static int countCostOfCalls();
    static void fail(int kind);
};

struct Echo {
    static Vector3i ints(const Vector3i& value);
    static void negate(Vector2f& value, const Vector2f& unused);
    static std::vector<Matrix2f> matrices(const std::vector<Matrix2f>& values);
    static std::vector<Vector2i> intVectors(const std::vector<Vector2i>& values);
    static std::vector<float> floats(const std::vector<float>& values);
    static std::vector<std::string> texts(const std::vector<std::string>& values);
    static std::string text(const std::string& value);
    static std::string bytes(const std::vector<int>& values);
    static std::vector<int> bytesOf(const std::string& text);
    static Ray reverse(Ray& ray);
    static std::string describe(jobject map);
    static jobject createBuffer(long long capacity);
    static std::string describeFormat(jstring name);
};

} // namespace Qenx
