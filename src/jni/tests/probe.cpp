/*
 * Gives the Java tests native objects whose ends, calls and costs can be counted. Tokens note
 * their id and thread when their body dies. Call-backs are reached through adapters kept in one
 * shared list, and the calls of Engine go to the adapter added last, so a holder must be added
 * before them. Other calls run on threads made here, to show how upcalls and failures behave away
 * from the Java caller. Echo sends values back changed or described, so that Java can compare
 * them.
 */
#include "jni/tests/probe.h"

#include "api/base/log_failure.h"
#include "core/runtime/exception.h"
#include "jni/java_lookup.h"
#include "jni/java_wrapper.h"
#include "testing/engine/allocation_count.h"

#include <atomic>
#include <stdexcept>
#include <thread>
#include <utility>

namespace Qenx {

using namespace JavaWrapper;
using Mirath::Runtime::JavaMachine;

namespace {

// Set while the program's statics are initialized, so it is the thread that does this which counts
// as the UI thread.
const std::thread::id uiThread = std::this_thread::get_id();
std::vector<int> endedIds;
std::atomic<int> endedCallbacks = 0;

struct TokenBody : Handle::Body {
    // The base is built before id, but only the address of id is needed here. Token::getId reads
    // the number back through that address.
    explicit TokenBody(int id) : Body(deleteAs<TokenBody>, &this->id), id(id) {}
    ~TokenBody() { endedIds.push_back(std::this_thread::get_id() == uiThread ? id : -id); }

    int id;
};

struct CallbackAdapter : AdapterOf<Callback> {
    using AdapterOf::AdapterOf;
};

std::vector<Mirath::System::SmartPtr<CallbackAdapter>> holders;
std::thread caller;
int callerCalls = 0;

// Counts what a thread looks up, by giving its environment a table of functions of its own.
class LookUpCounter {
public:
    // Saves the real table and copies it whole, so that functions not replaced below work as
    // before. env must stay declared before table, because this initializer already uses it. The
    // new table is installed last, when it is complete.
    LookUpCounter() : table(*(original = env->functions)) {
        count = 0;
        countCallsOf<&Table::FindClass>(table.FindClass);
        countCallsOf<&Table::GetObjectClass>(table.GetObjectClass);
        countCallsOf<&Table::GetMethodID>(table.GetMethodID);
        countCallsOf<&Table::GetStaticMethodID>(table.GetStaticMethodID);
        countCallsOf<&Table::GetFieldID>(table.GetFieldID);
        env->functions = &table;
    }
    // Must happen before table dies with this object, or the thread's environment would point to
    // freed memory.
    ~LookUpCounter() { env->functions = original; }

    static inline int count = 0;

private:
    using Table = JNINativeInterface_;

    // A JNI entry is a plain function pointer, so the lambda can capture nothing. It finds the
    // real function through the static original and the member given as template argument, which
    // is why one counter at a time can be in use.
    template <auto member, typename Result, typename... Arguments>
    static void countCallsOf(Result (*&entry)(Arguments...)) {
        entry = [](Arguments... arguments) { return ++count, (original->*member)(arguments...); };
    }

    static inline const Table* original = nullptr;
    JNIEnv* const env = JavaMachine::getEnv();
    Table table;
};

struct NamelessException : Mirath::System::ExceptionBase {
    NamelessException() : ExceptionBase(0) {}
    std::string getModuleName() const override { return ""; }
    const char* what() const noexcept override { return "composed"; }
};

// Answers an empty string when all went well, otherwise the step that failed. A good call follows
// each kind of failure, to show that nothing of it lingers: for (1, 2, 3) onVector must answer (2,
// 4, 6).
std::string checkOneRound(Callback& good, Callback& missing, Callback& givesNull, Callback& throwing) {
    const Vector3f value(1, 2, 3);
    const auto isGood = [&] {
        return good.onVector(value) == value * 2.0F &&
               good.onSequence({{}, {1, 2, 3, 4}}, "\xF0\x9F\x98\x80") == 12;
    };
    // -1 is the answer of Callback::onSequence itself, so this call has to end in the C++ default.
    if (missing.onFloat(1) != 0 || missing.onSequence({}, "") != -1 || !isGood())
        return "after a missing method";
    if (givesNull.onVector(value) != Vector3f() || !isGood())
        return "after null";
    try {
        throwing.onVector(value);
        return "nothing thrown";
    } catch (const Swig::DirectorException& thrown) {
        // Another class or message is returned as the failure text, to show what came instead.
        if (thrown.getClassName() != "java/lang/IllegalStateException" || thrown.what() != std::string("no"))
            return thrown.getClassName() + thrown.what();
    }
    return isGood() ? "" : "after an exception";
}

} // namespace

Token::Token(int id) : Handle(new TokenBody(id)) {}

int Token::getId() const {
    return *static_cast<int*>(get());
}

std::vector<int> Token::takeEndedIds() {
    return std::exchange(endedIds, {});
}

Callback::~Callback() {
    ++endedCallbacks;
}

int Callback::getEndedCount() {
    return endedCallbacks;
}

void Engine::addHolder(Callback& callback) {
    holders.push_back(callback.getAdapter<CallbackAdapter>(callback).share<CallbackAdapter>());
}

void Engine::dropHolders() {
    // Joined at once, so the holders are gone when this returns, though they were released on
    // another thread.
    std::thread([] { holders.clear(); }).join(); // as a render thread would
}

Callback* Engine::getCallback() {
    return holders.back()->getOwner();
}

float Engine::call(float value) {
    // The lambda overwrites value only if it runs; without an owner the argument is left as it
    // was.
    holders.back()->call([&](Callback& owner) { value = owner.onFloat(value); });
    return value;
}

void Engine::startCalling() {
    callerCalls = 0;
    // The thread has its own share of the adapter, so dropHolders cannot end it during the loop.
    // The loop ends when call finds no owner; a round counts once, though it makes two upcalls.
    caller = std::thread([adapter = holders.back()] {
        while (adapter->call([](Callback& owner) { owner.onFloat(0), owner.onSequence({}, ""); }))
            ++callerCalls;
    });
}

int Engine::stopCalling() {
    // Blocks until the call-back is gone, so that has to be brought about first. After the join
    // the plain counter can be read without a race.
    caller.join();
    return callerCalls;
}

std::string Engine::callInTurn(Callback& good, Callback& missing, Callback& givesNull, Callback& throwing,
                               int rounds) {
    std::string failure;
    std::thread([&] {
        for (int round = 0; round < rounds && failure.empty(); ++round)
            logFailureOf("callInTurn", [&] {
                // Stays in place if checkOneRound throws, as the assignment below is then never
                // reached, and so ends the loop.
                failure = "a good call threw";
                failure = checkOneRound(good, missing, givesNull, throwing);
            });
        logFailureOf("callInTurn", [&] { throwing.onVector({}); });
    }).join();
    return failure;
}

void Engine::callBoth(Callback& first, Callback& second, bool withExceptionPending) {
    if (withExceptionPending)
        Swig::throwJavaException(JavaMachine::getEnv(), Swig::ArithmeticException, "earlier");
    first.onFloat(0);
    second.onVector({});
}

int Engine::countCostOfCalls() {
    // Done before counting starts, so that what is looked up or allocated just once is left out. A
    // single allocation in each later call would then add 1000 to the result.
    call(0);
    const LookUpCounter lookUps;
    const std::size_t before = zel_testing::getAllocationCount();
    for (int i = 0; i < 1000; ++i)
        call(1);
    return LookUpCounter::count + static_cast<int>(zel_testing::getAllocationCount() - before);
}

void Engine::fail(int kind) {
    using Mirath::Runtime::Exception;
    // Leaves a Java exception pending before each kind of throw, so the export has to deal with
    // both.
    Swig::throwJavaException(JavaMachine::getEnv(), Swig::ArithmeticException, "earlier");
    switch (kind) {
    case 0:
        throw Mirath::Runtime::NullPointerException("Widget is null");
    case 1:
        throw Exception(Exception::Timeout, "Too late");
    case 2:
        throw NamelessException();
    case 3:
        // A byte that is never valid in UTF-8, then a valid character of four bytes.
        throw std::invalid_argument("Name \xFF\xF0\x9F\x98\x80");
    case 4:
        throw kind;
    default:
        throw JavaExceptionPending();
    }
}

Ray Echo::reverse(Ray& ray) {
    const Ray before = ray;
    // The braces build a whole new Ray before the assignment, so origin and direction swap without
    // a temporary. A mask of 0 becomes one with all bits set.
    ray = {ray.direction, ray.origin, ~ray.visibilityMask, !ray.isGeometryIntersect};
    return before;
}

std::string Echo::describe(jobject map) {
    static constinit JavaClass tokenClass("com/corvane/android/sdk/zel/probe/QEToken");
    struct Describer : JavaMapProcessor {
        void process(const std::string& key, jobject value) override {
            const auto* token =
                static_cast<Token*>(getProxyAddress(JavaMachine::getEnv(), value, tokenClass));
            // A key "a" with token 7 adds "a=7 ", with the space after the last entry too.
            text += key + '=' + std::to_string(token->getId()) + ' ';
        }
        std::string text;
    } describer;
    readMap(JavaMachine::getEnv(), map, describer);
    return describer.text;
}

jobject Echo::createBuffer(long long capacity) {
    // Static, because the buffer refers to this memory after the call has returned. It has four
    // bytes, the bound for a capacity that Java reads through.
    static int number = 0x01020304;
    return createDirectByteBuffer(nullptr, capacity > 0 ? &number : nullptr, capacity);
}

std::string Echo::describeFormat(jstring name) {
    JNIEnv* const env = JavaMachine::getEnv();
    const int format = getBitmapFormat(env, name);
    std::string again;
    // Turns the number back into a name, so the text shows whether the way there and back agrees,
    // followed by both format numbers.
    readString(env, getBitmapFormatName(env, format), again);
    return again + ' ' + std::to_string(format) + ' ' + std::to_string(getTextureFormat(nullptr, name));
}

} // namespace Qenx
