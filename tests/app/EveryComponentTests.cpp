#include <gtest/gtest.h>

#include "app/Types.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"

namespace app {
namespace {

using namespace engine;

// Adds the component and the siblings that it requires; without them templates can't be read.
void AddWithSiblings(SceneObject& object, const TypeInfo& type) {
  for (const TypeInfo* sibling : type.MarkTypes(Requires::kSiblings))
    if (!object.FindPart(*sibling))
      AddWithSiblings(object, sibling->CanCreate() ? *sibling : *TypeRegistry::Shared().DerivedFrom(*sibling).front());
  object.AddComponent(type);
}

// Each component can be put on an object alone, with its defaults. It may log a missing reference, but never ends the
// program: a mistake in a template costs that component only.
TEST(EveryComponent, RunsAloneWithItsDefaults) {
  RegisterTypes(TypeRegistry::Shared());
  HeadlessApp app;
  const LogCapture log;  // most components log missing references
  SceneObject& canvas = CreateObject("Canvas", nullptr, RectTransform::StaticType());
  canvas.AddComponent<Canvas>();
  int count = 0;
  for (const TypeInfo* type : TypeRegistry::Shared().DerivedFrom(TypeOf<Component>())) {
    if (!type->CanCreate() || type->IsA<Transform>()) continue;
    SCOPED_TRACE(type->Name());
    SceneObject& object = CreateObject(std::string(type->Name()), &canvas, RectTransform::StaticType());
    AddWithSiblings(object, *type);
    app.Step();
    object.SetActive(false);
    object.SetActive(true);
    app.Step(0.5);
    DestroyNow(&object);
    app.Step();
    ++count;
  }
  EXPECT_GT(count, 300);
}

}  // namespace
}  // namespace app
