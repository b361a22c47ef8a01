/*
 * Loads the project settings once and looks up layer numbers in them.
 */
#include "engine/scene/Project.h"

#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/serial/Json.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Scene");

// A missing text and a JsonError both give a default Project, with no first scene and no layers.
Project Read() {
  const std::optional<std::string> text = ReadText(PackagedFolder(), "project.json");
  try {
    if (text) return FromJson<Project>(*text, JsonOptions::Plain());
  } catch (const JsonError& error) {
    kLog.Error(error, "project.json can't be read");
  }
  return {};
}

}  // namespace

void Project::Describe(TypeBuilder<Project>& t) {
  t.Field("firstScene", &Project::firstScene);
  t.Field("layers", &Project::layers);
}

const Project& Project::Get() {
  static const Project project = Read();
  return project;
}

// The number is the place in the list: with the layers "A" and "B", "B" gives 1.
// SceneObject::SetLayer ignores the -1 of an unknown name.
int FindLayer(std::string_view name) {
  const std::vector<std::string>& layers = Project::Get().layers;
  const auto place = std::ranges::find(layers, name);
  if (place != layers.end()) return static_cast<int>(place - layers.begin());
  kLog.Error("There is no layer {Name}", name);
  return -1;
}

}  // namespace engine
