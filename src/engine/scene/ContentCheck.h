#pragma once

#include <functional>
#include <span>
#include <string>

#include "engine/scene/SceneObject.h"

namespace engine {

class AssetService;

// Checks the objects of one template or scene file, and logs an error for each fault.
using ContentCheck = std::function<void(const std::string& address, std::span<SceneObject* const> roots)>;

// Adds a check for rules of the game, such as unique ids. All checks run on every file, in the order of addition.
void AddContentCheck(ContentCheck check);

struct ContentReport {
  int files = 0;
  int errors = 0;
};

// Loads every template, scene and settings file in the service's catalog and runs all checks. Errors are logged.
ContentReport CheckContent(AssetService& assets);

}  // namespace engine
