#pragma once

#include <vector>

#include "engine/entity/System.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"

namespace battle {

// Clients that show something: gives every character the figure that its item names, which goes where the character is
// and moves its legs. The figure ends with the character.
class CharacterVisualSystem final : public engine::System {
 public:
  ENGINE_TYPE(CharacterVisualSystem)
  static void Place(engine::SystemPlace& p);

 private:
  struct Figure {
    engine::Entity Character;
    engine::InstanceLoad Load;
    engine::Ref<engine::SceneObject> Object;  // null until it is loaded
  };

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void Request(engine::Entity character);
  void Animate(const Figure& figure) const;

  engine::EntityQuery _newCharacters;
  std::vector<Figure> _figures;
};

}  // namespace battle
