#pragma once

// Reads the binary scene files that end in ".s3d". The application owns it; it keeps nothing from one file to
// the next. The steps of reading are in `binary/`.

#include "scene_import/scene_parser_base.h"

#include <vector>

namespace Mirath::ModelImporter {

class Scene3DBinaryParser : public SceneParserBase {
public:
    class Scene3DBinaryReader;
    class ParserData;

    using SceneParserBase::SceneParserBase;

    [[nodiscard]] static const std::vector<std::string>& getExtensions();

    // A damaged file ends the events early. The listener hears why only for a file that can't be opened, a
    // wrong header and an unknown chunk that passes the end; the rest goes to the log.
    void parse(const std::string& fileName) override;
};

} // namespace Mirath::ModelImporter
