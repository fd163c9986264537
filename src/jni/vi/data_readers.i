// Sources of bytes for the engine: written in Java, or native over a file or an asset.

%{
#include "api/base/readers/asset_data_reader.h"
#include "api/base/readers/file_data_reader.h"
%}

%rename(QEDataReaderBase) Qenx::DataReader;
%rename(QEFileDataReaderNative) Qenx::FileDataReader;
%rename(QEAssetDataReaderNative) Qenx::AssetDataReader;
%feature("director") Qenx::DataReader;
%feature("notabstract") Qenx::FileDataReader;
%feature("nodirector") Qenx::FileDataReader;
%feature("notabstract") Qenx::AssetDataReader;
%feature("nodirector") Qenx::AssetDataReader;

// A size and an address are one buffer in Java, which takes the name of the first.
// The export ignores its buffer, and asks for no bytes.
%typemap(jni) (unsigned int buffer, void *bytes) "jobject"
%typemap(jtype) (unsigned int buffer, void *bytes) "java.nio.ByteBuffer"
%typemap(jstype) (unsigned int buffer, void *bytes) "java.nio.ByteBuffer"
%typemap(javain) (unsigned int buffer, void *bytes) "$javainput"
%typemap(javadirectorin) (unsigned int buffer, void *bytes) "$jniinput"
%typemap(in) (unsigned int buffer, void *bytes) "$1 = 0; $2 = nullptr;"
%typemap(directorin, descriptor="Ljava/nio/ByteBuffer;") (unsigned int buffer, void *bytes) %{
  $input = createByteBuffer(jenv, DirectBytes(static_cast<std::byte*>($2), $1));
  const Swig::UpcallArgument $1_owner(jenv, $input, swigjobj); %}

namespace Qenx {

/**
 * A source of bytes, which the engine reads on the thread that loads. It serves one load at a time, and is kept
 * meanwhile. A reader in Java overrides all four methods, without calling super.
 */
class DataReader {
public:
    /** For subclasses. */
    DataReader();
    virtual ~DataReader();
    /** The length of the whole source in bytes. The position stays. */
    virtual long long getSize() = 0;
    /**
     * Puts the next bytes into the buffer, at most its capacity, and answers how many: 0 at the end. The buffer is
     * the engine's memory and must not be used after the call. Called from Java, a native reader reads nothing.
     */
    virtual int read(unsigned int buffer, void *bytes) = 0;
    /** The next read starts this many bytes from the beginning. */
    virtual void seek(long long position) = 0;
    /** Releases the source. The engine calls it when a load ends, however it ends. */
    virtual void close() = 0;
};

/** Reads a file through its descriptor, without calls into Java. Overriding its methods has no effect. */
class FileDataReader : public DataReader {
public:
    /** Empty until init. */
    FileDataReader();
    ~FileDataReader();
    /** Takes an object that has getFD, such as a FileInputStream, which is closed with the reader. */
    void init(JavaDescriptorSource source);
};

/** Reads one of the application's assets, without calls into Java. Overriding its methods has no effect. */
class AssetDataReader : public DataReader {
public:
    /** Empty until init. */
    AssetDataReader();
    ~AssetDataReader();
    /** Opens the asset of this name; throws without one. */
    void init(JavaAssetManager assetManager, const std::string& name);
    /** Takes a stream that an asset manager opened, which is read from its start and closed with the reader. */
    void init(JavaAssetStream assetInputStream);
};

} // namespace Qenx
