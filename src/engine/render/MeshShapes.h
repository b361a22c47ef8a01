#pragma once

#include <string_view>

#include "engine/math/Types.h"

namespace engine {

class Mesh;

// Fills the mesh with one of the built-in shapes ("Builtin/Box"). False for any other address.
bool MakeShape(std::string_view address, Mesh& mesh);

}  // namespace engine
