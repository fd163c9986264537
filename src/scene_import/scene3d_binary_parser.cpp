/*
 * Asks the provider for the named file and, when it gives a stream, reads that through a
 * ParserData made for this one call.
 */
#include "scene_import/scene3d_binary_parser.h"

#include "scene_import/binary/parser_data.h"

namespace Mirath::ModelImporter {

const std::vector<std::string>& Scene3DBinaryParser::getExtensions() {
    static const std::vector<std::string> extensions{"s3d"};
    return extensions;
}

void Scene3DBinaryParser::parse(const std::string& fileName) {
    const std::string cannotOpen = "Scene3DBinaryParser: Can not open scene file - '" + fileName + "'.";
    // reportError comes back when there is a listener, so this return keeps the null provider from
    // being called.
    if (resourceProvider == nullptr)
        return reportError(cannotOpen + " ResourceProvider is null pointer.");
    const SmartPtr<System::Stream> stream = resourceProvider->getStream(fileName);
    if (!stream)
        return reportError(cannotOpen);
    ParserData(*this, stream).readFile(fileName);
}

} // namespace Mirath::ModelImporter
