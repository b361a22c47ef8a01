#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Each turns the bytes of a source file into those of a packed one, and throws when it can't.

namespace core {
class DesignNames;
}

namespace importer {

using Bytes = std::vector<uint8_t>;

Bytes ImportPicture(std::span<const uint8_t> png, bool isRepeated);
Bytes ImportWave(std::span<const uint8_t> wav);
Bytes ImportVorbis(std::span<const uint8_t> ogg);

// A mesh is written as a list of shapes, triangles of its own, or both:
//
//   { "format": 1,
//     "bones": [ {"name": "Hips", "position": [0, 1, 0]} ],
//     "shapes": [ {"shape": "Builtin/Capsule", "position": [0, 1.2, 0], "rotation": [0, 0, 90], "scale": [0.3, 0.3,
//     0.3],
//                  "color": "#C04030", "bone": "Hips"} ],
//     "vertices": [[0, 0, 0], [0, 1, 0], [1, 0, 0]], "triangles": [[0, 1, 2]] }
Bytes ImportMesh(std::string_view json);

// Replaces the names of types, things and texts by their ids.
Bytes ImportDesign(std::string text, const core::DesignNames& names);

}  // namespace importer
