// The key event.

%{
#include "api/ui/key_event.h"

using Qenx::KeyTime;
%}

JAVA_TYPES(KeyTime, jlong, long, long)
%typemap(in) KeyTime "$1 = Qenx::toKeyTime($input);"
%typemap(out) KeyTime "$result = Qenx::toJavaTime($1);"
%typemap(javain) KeyTime "$javainput"
%typemap(javaout) KeyTime {
    return $jnicall;
  }

// The record of an upcall lies on the native stack. Its parameter is named `event`.
%typemap(javadirectorin) const Qenx::KeyEvent &event "lent"
%typemap(javadirectorout) bool onKeyEvent, bool dispatchKeyEvent "QEKeyEvent.lend(event, lent -> $javacall)"

%typemap(javacode) Qenx::KeyEvent %{
  /** The key is pressed. */
  public static final int ACTION_DOWN = 0;
  /** The key is released. */
  public static final int ACTION_UP = 1;
  /** Several presses, or a whole text. */
  public static final int ACTION_MULTIPLE = 2;
  /** The action of a new event. */
  public static final int ACTION_NONE = 3;

  /** No flag. The flags are indices, not the platform's bits: an event has one of them. */
  public static final int FLAG_NONE = 0;
  /** The press was cancelled. */
  public static final int FLAG_CANCELED = 1;
  /** The press was cancelled by a long press. */
  public static final int FLAG_CANCELED_LONG_PRESS = 2;
  /** The key is an input method's "next" or "done". */
  public static final int FLAG_EDITOR_ACTION = 3;
  /** The event stands in for one that nobody consumed. */
  public static final int FLAG_FALLBACK = 4;
  /** The event comes from a trusted part of the system. */
  public static final int FLAG_FROM_SYSTEM = 5;
  /** The event does not end the touch mode. */
  public static final int FLAG_KEEP_TOUCH_MODE = 6;
  /** The first repetition after the time of a long press. */
  public static final int FLAG_LONG_PRESS = 7;
  /** The event comes from a keyboard on the screen. */
  public static final int FLAG_SOFT_KEYBOARD = 8;
  /** The key has been followed since its press. */
  public static final int FLAG_TRACKING = 9;
  /** The event comes from a key area of the touch screen. */
  public static final int FLAG_VIRTUAL_HARD_KEY = 10;
  /** The key has woken the device. */
  public static final int FLAG_WOKE_HERE = 11;

  /** Gives the handler a proxy of the record at this address, which is good until it returns. */
  static boolean lend(long address, java.util.function.Predicate<QEKeyEvent> handler) {
    QEKeyEvent lent = new QEKeyEvent(address, false);
    try {
      return handler.test(lent);
    } finally {
      lent.swigCPtr = 0;
    }
  }
%}

%define KEY_MODIFIER(NAME, MEANING)
    /** Whether MEANING. */
    bool is##NAME() const;
    /** Sets whether MEANING. */
    void set##NAME(bool on);
%enddef

namespace Qenx {

/**
 * One action of one key. Times are milliseconds since 1970, limited to 9e15 either way. An event that a handler
 * receives is good only during that call, and afterwards throws a NullPointerException: make a new one for later use.
 * The engine never looks at the action: unless a handler consumes them, the press and the release of an arrow key each
 * move the focus.
 */
class KeyEvent {
public:
    /** Without key and action; both times are now. */
    KeyEvent();
    /** With Android's key code, an ACTION and a FLAG. The arrows up, down, left and right are 19 to 22, tab is 61. */
    KeyEvent(int keyCode, int action, int flag = 0);
    /** With Android's key code, an ACTION, a time, what the key has typed, and a FLAG. */
    KeyEvent(int keyCode, int action, KeyTime eventTime, const std::string& character, int flag = 0);

    /** Sets these; the repeat count, the modifiers and the down time stay. */
    void setKeyEvent(int keyCode, int action, KeyTime eventTime, const std::string& character, int flag = 0);
    /** Makes it as a new one is. */
    void resetKeyEvent();
    /** The platform's code of the key. */
    int getKeyCode() const;
    /** What the key did: an ACTION constant. */
    int getKeyAction() const;
    /** Its FLAG constant. Any other number reaches the handlers as FLAG_NONE. */
    int getKeyFlag() const;
    /** What the key has typed. */
    const std::string& getCharacter() const;
    /** How often the key has repeated. It is lost on the way into the engine. */
    void setRepeatCount(int count);
    /** How often the key has repeated; 0 in every handler. */
    int getRepeatCount() const;
    /** When it happened, in milliseconds since 1970. */
    void setEventTime(KeyTime time);
    /** When it happened, in milliseconds since 1970. */
    KeyTime getEventTime() const;
    /** When the key was pressed, in milliseconds since 1970. */
    void setDownTime(KeyTime time);
    /** When the key was pressed, in milliseconds since 1970. */
    KeyTime getDownTime() const;

    KEY_MODIFIER(LeftCtrlPressed, the left control key is held)
    KEY_MODIFIER(RightCtrlPressed, the right control key is held)
    KEY_MODIFIER(LeftShiftPressed, the left shift key is held)
    KEY_MODIFIER(RightShiftPressed, the right shift key is held)
    KEY_MODIFIER(LeftAltPressed, the left alt key is held)
    KEY_MODIFIER(RightAltPressed, the right alt key is held)
    KEY_MODIFIER(FunctionPressed, the function key is held)
    KEY_MODIFIER(MetaPressed, a meta key is held)
    KEY_MODIFIER(SymPressed, the symbol key is held)
    KEY_MODIFIER(NumLockOn, num lock is on)
    KEY_MODIFIER(CapsLockOn, caps lock is on)
    KEY_MODIFIER(ScrollLockOn, scroll lock is on)
    KEY_MODIFIER(System, it is a system key; this is lost on the way into the engine)
    KEY_MODIFIER(Printable, the key prints; this is lost on the way into the engine)
};

} // namespace Qenx
