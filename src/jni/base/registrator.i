%{
#include "api/base/memory_registrator.h"
%}

%rename(QERegistrator) Qenx::MemoryRegistrator;
%feature("director") Qenx::MemoryRegistrator;

%typemap(javaconstruct, directorconnect="\n    $imclassname.$javaclazznamedirector_connect(this, swigCPtr, true, true);")
    Qenx::MemoryRegistrator {
    this($imcall, true);$directorconnect
    Registrators.add(this);
  }
%typemap(javadestruct, methodname="destroy", methodmodifiers="protected", parameters="long swigCPtr")
    Qenx::MemoryRegistrator {
    Registrators.remove(this);
    $jnicall;
  }

namespace Qenx {

/**
 * Maps the addresses of native objects to their proxies. The library has one of its own; an application that
 * wants another makes it before any other object. A subclass overrides all five methods, never calls those of
 * this class, and is called on any thread.
 */
class MemoryRegistrator {
public:
    /**
     * Takes the place of the registrator in use, without its entries, and lives as long as the process. If it is
     * deleted, the library's own is back.
     */
    MemoryRegistrator();
    virtual ~MemoryRegistrator();

    /** Notes the proxy of an address, without keeping it alive. */
    virtual bool Register(jobject proxy, long long address) = 0;
    /** Forgets the address, also on the management list. */
    virtual bool Deregister(long long address) = 0;
    /** Keeps the address's proxy alive until it has been removed as often as it was added. */
    virtual bool AddToManagementList(long long address) = 0;
    /** Undoes one AddToManagementList. */
    virtual bool RemoveFromManagementList(long long address) = 0;
    /** The proxy of an address, or null. */
    virtual jobject GetObjectByPointer(long long address) = 0;
};

} // namespace Qenx
