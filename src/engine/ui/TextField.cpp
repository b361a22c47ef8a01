/*
 * Edits one line of text at a caret, in at most one field at a time. The text is stored as UTF-8
 * while the caret counts characters, so edits convert the text, change it and convert it back.
 * Typing, keys and the screen keyboard all go through Edit, which applies the limit, stores and
 * shows the text and raises onChanged. Editing lasts from Activate to Deactivate, which raises
 * onEndEdit.
 */
#include "engine/base/Text.h"
#include "engine/device/IDevice.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/RichText.h"
#include "engine/ui/Widgets.h"

namespace engine {

namespace {

// The field that is being edited; null when there is none.
Ref<TextField> active;

std::string ToText(std::u32string_view characters) {
  std::string text;
  for (const char32_t character : characters) AppendCharacter(text, character);
  return text;
}

}  // namespace

void TextField::Describe(TypeBuilder<TextField>& t) {
  t.Base<Selectable>().Implements<IPointerHandler>().Mark(Steps::kUpdate);
  t.Field("text", &TextField::_text);
  t.Field("characterLimit", &TextField::_characterLimit);
  t.Field("label", &TextField::_label);
  t.Field("placeholder", &TextField::_placeholder);
  t.Field("caret", &TextField::_caret);
  t.Field("onChanged", &TextField::_onChanged);
  t.Field("onEndEdit", &TextField::_onEndEdit);
  t.Method("Activate", &TextField::Activate);
}

TextField* TextField::Active() {
  return active.Get();
}

// Puts the caret at the end. The character limit isn't applied here, only to edits.
void TextField::SetTextSilently(std::string text) {
  _text = std::move(text);
  _caretPlace = CountCharacters(_text);
  Show();
}

void TextField::SetText(std::string text) {
  // An equal text raises nothing, so a handler can write the same text back without starting a
  // loop.
  if (text == _text) return;
  SetTextSilently(std::move(text));
  _onChanged.Raise(AnyValue(_text));
}

void TextField::Activate() {
  if (IsActive() || !IsInteractable()) return;
  // Has to happen before this field takes over, because Deactivate clears the active field and
  // closes the keyboard.
  if (TextField* other = Active()) other->Deactivate();
  active = this;
  SelectObject(&Object());
  _caretPlace = CountCharacters(_text);
  if (IDevice::Current().HasScreenKeyboard()) IDevice::Current().OpenKeyboard(_text);
  Show();
}

void TextField::Deactivate() {
  if (!IsActive()) return;
  // Cleared first, so that Show hides the caret and a handler of onEndEdit can activate a field
  // again.
  active = nullptr;
  IDevice::Current().CloseKeyboard();
  Show();
  _onEndEdit.Raise(AnyValue(_text));
}

void TextField::OnUpdate() {
  if (!IsActive()) return;
  if (const ScreenKeyboard* keyboard = IDevice::Current().Keyboard()) {
    const ScreenKeyboard typed = *keyboard;  // handlers may close the keyboard
    // The screen keyboard holds the whole text, which replaces this one in every update; Edit
    // raises the event only if it differs. The caret goes to the end.
    Edit(ToCharacters(typed.text), SIZE_MAX);
    if (typed.isDone) return Deactivate();
  }
  if (SelectedObject() != &Object()) Deactivate();
}

void TextField::Type(std::string_view text) {
  std::u32string characters = ToCharacters(_text);
  std::u32string typed = ToCharacters(text);
  std::erase_if(typed, [](char32_t character) { return character < ' '; });  // a text field has one line
  _caretPlace = std::min(_caretPlace, characters.size());
  if (_characterLimit > 0) {
    const size_t limit = static_cast<size_t>(_characterLimit);
    // Trims the typed part rather than the end of the existing text: with a limit of 10 and 8
    // characters present, 2 of 5 are inserted. The inner minimum keeps the unsigned difference
    // from wrapping when the text is already too long.
    typed.resize(std::min(typed.size(), limit - std::min(characters.size(), limit)));
  }
  characters.insert(_caretPlace, typed);
  Edit(std::move(characters), _caretPlace + typed.size());
}

void TextField::Press(TextKey key) {
  std::u32string characters = ToCharacters(_text);
  const size_t caret = std::min(_caretPlace, characters.size());
  switch (key) {
    case TextKey::Backspace:
      if (caret > 0) Edit(characters.erase(caret - 1, 1), caret - 1);
      break;
    case TextKey::Delete:
      if (caret < characters.size()) Edit(characters.erase(caret, 1), caret);
      break;
    case TextKey::Left:
      // Subtracts 1 only if there is a character to the left, since an unsigned 0 would wrap to
      // the end. To the right, Edit limits the caret.
      Edit(std::move(characters), caret - (caret > 0));
      break;
    case TextKey::Right:
      Edit(std::move(characters), caret + 1);
      break;
    case TextKey::Home:
      Edit(std::move(characters), 0);
      break;
    case TextKey::End:
      Edit(std::move(characters), SIZE_MAX);
      break;
    case TextKey::Enter:
    // Both keys keep the text as it is and only end the editing.
    case TextKey::Escape:
      Deactivate();
      break;
    case TextKey::Paste:
      Type(IDevice::Current().Clipboard());
      break;
  }
}

void TextField::Edit(std::u32string text, size_t caret) {
  if (_characterLimit > 0) text.resize(std::min(text.size(), static_cast<size_t>(_characterLimit)));
  _caretPlace = std::min(caret, text.size());
  std::string edited = ToText(text);
  const bool isChanged = edited != _text;
  _text = std::move(edited);
  Show();
  // Raised last, when text, caret and label already agree. Mere caret moves also pass through
  // here, but raise nothing.
  if (isChanged) _onChanged.Raise(AnyValue(_text));
}

void TextField::OnPointer(PointerKind, PointerEvent& e) {
  // Does nothing if the field is already active, so a further press only moves the caret. A field
  // that can't be used stays inactive and returns below.
  Activate();
  const Label* label = _label.Get();
  if (!IsActive() || !label) return;
  if (const std::optional<Vec2> point = label->GetRect().ScreenToLocal(e.position, e.pressCamera.Get())) {
    _caretPlace = static_cast<size_t>(label->CharacterAt(*point));
    Show();
  }
}

void TextField::Show() const {
  Label* label = _label.Get();
  if (label) {
    label->SetRich(false);  // tags that players write are only text
    label->SetText(_text);
  }
  if (SceneObject* placeholder = _placeholder.Get()) placeholder->SetActive(_text.empty());
  RectTransform* caret = _caret.Get();
  if (!caret) return;
  caret->Object().SetActive(IsActive());
  if (!label || !IsActive()) return;
  // The label has to have the new text by now, because the caret's place is looked up in it.
  const Label::Caret place = label->CaretAt(static_cast<int>(_caretPlace));
  // Half the height is added to the foot, as the caret is positioned by its middle.
  const Vec3 foot = label->GetRect().ToWorld({place.foot.x, place.foot.y + place.height / 2, 0});
  caret->SetSize(Axis::Y, place.height);
  caret->SetPosition(foot);
}

}  // namespace engine
