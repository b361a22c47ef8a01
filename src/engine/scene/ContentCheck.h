#pragma once

#include <functional>
#include <span>
#include <string>

#include "engine/scene/SceneObject.h"

namespace engine {

class AssetService;

// Looks at the objects of one template or scene file and logs an Error for each fault.
using ContentCheck = std::function<void(const std::string& address, std::span<SceneObject* const> roots)>;

// For what only the game knows, such as ids that must not repeat. Each runs on every file, in the order of adding.
void AddContentCheck(ContentCheck check);

struct ContentReport {
  int files = 0;
  int errors = 0;
};

// Loads every template, scene and settings file of the service's catalog and runs all checks. Errors are in the log.
ContentReport CheckContent(AssetService& assets);

}  // namespace engine
