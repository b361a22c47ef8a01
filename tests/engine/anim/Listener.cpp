/*
 * Describes the test components and behaviours to the type system, so that scenes, controllers and
 * clips in JSON can use them by name. The fixtures call RegisterTestTypes before they load any of
 * these.
 */
#include "Listener.h"

#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

void Listener::Describe(TypeBuilder<Listener>& t) {
  t.Base<Component>();
  t.Field("glow", &Listener::glow);
  t.Field("color", &Listener::color);
  t.Field("isOn", &Listener::isOn);
  // Clip events and CallByName reach methods by these names.
  t.Method("OnStep", &Listener::OnStep);
  t.Method("OnSound", &Listener::OnSound);
  t.Method("OnBlink", &Listener::OnBlink);
}
void Note::Describe(TypeBuilder<Note>& t) {
  t.Base<StateBehaviour>();
  t.Field("text", &Note::text);
}
void LateNote::Describe(TypeBuilder<LateNote>& t) {
  t.Base<OnceBehaviour>();
  t.Field("event", &LateNote::event);
  t.Field("delay", &LateNote::delay);
}
void Shape::Describe(TypeBuilder<Shape>& t) {
  t.Base<Component>().Implements<ISeen>();
}

void RegisterTestTypes() {
  // Shape is left out: the tests add it in code, not by name from JSON.
  TypeRegistry::Shared().Add<Listener, Note, LateNote>();
}

}  // namespace engine
