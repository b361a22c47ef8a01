#pragma once

#include <string_view>

#include "engine/math/Types.h"

namespace engine {

class Mesh;

// Fills the mesh with a built-in shape ("Builtin/Box"). False for any other address.
bool MakeShape(std::string_view address, Mesh& mesh);

}  // namespace engine
