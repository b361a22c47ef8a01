/*
 * Fills a small panel about an object in a raid with its name, an icon picked by state and an
 * optional status line. The icon comes from a configured list, with a default for states that have
 * no sprite there. InitializeFrom sets all parts anew, so one view can serve one object after
 * another.
 */
#include "ui/items/views/item/InformationObjectView.h"

#include <algorithm>

#include "engine/render/Sprite.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"

namespace ui {

void Describe(engine::TypeBuilder<InformationObjectView::State>& t) {
  using enum InformationObjectView::State;
  t.Value("Other", Other);
  t.Value("UnknownObject", UnknownObject);
  t.Value("LootBody", LootBody);
  t.Value("QuestItem", QuestItem);
  t.Value("Container", Container);
  t.Value("UninspectedContainer", UninspectedContainer);
  t.Value("Door", Door);
  t.Value("Ladder", Ladder);
  t.Value("PlaceItem", PlaceItem);
  t.Value("StartProcess", StartProcess);
}

void InformationObjectView::SpriteDescription::Describe(engine::TypeBuilder<SpriteDescription>& t) {
  t.Field("State", &SpriteDescription::State);
  t.Field("Sprite", &SpriteDescription::Sprite);
}

void InformationObjectView::Describe(engine::TypeBuilder<InformationObjectView>& t) {
  t.Base<BaseView>();
  t.Field("_icon", &InformationObjectView::_icon);
  t.Field("_setNativeSize", &InformationObjectView::_setNativeSize);
  t.Field("_defaultSprite", &InformationObjectView::_defaultSprite);
  t.Field("_sprites", &InformationObjectView::_sprites);
  t.Field("_nameStringEvent", &InformationObjectView::_nameStringEvent);
  t.Field("_statusStringEvent", &InformationObjectView::_statusStringEvent);
  t.Field("_statusString", &InformationObjectView::_statusString);
}

void InformationObjectView::InitializeFrom(const engine::LocalizedString& localizedName, State state,
                                           const engine::LocalizedString& localizedStatusName) {
  _nameStringEvent->SetString(localizedName);
  // An entry without a sprite is passed over as if it weren't there, so its state gets a later
  // entry or the default.
  const auto found =
      std::ranges::find_if(_sprites, [&](const SpriteDescription& s) { return s.State == state && s.Sprite; });
  const engine::AssetRef<engine::Sprite>& sprite = found == _sprites.end() ? _defaultSprite : found->Sprite;
  // Undoes an earlier SetIconEnabled(false), which would otherwise still hide the icon for the
  // next object.
  SetIconEnabled(true);
  _icon->SetSprite(sprite);
  // A sprite of 64 by 32 pixels makes the icon 64 by 32. Without a sprite there is nothing to
  // measure, and the icon keeps its last size.
  if (_setNativeSize && sprite) engine::RectTransform::Of(_icon->Object())->SetSize(sprite->PixelRect().Size());
  if (!localizedStatusName.IsEmpty()) _statusStringEvent->SetString(localizedStatusName);
  // An empty status leaves the old text in the label, so hiding the line is what keeps it off the
  // screen.
  _statusString->SetVisible(!localizedStatusName.IsEmpty());
}

void InformationObjectView::SetIconEnabled(bool value) const {
  _icon->SetEnabled(value);
}

}  // namespace ui
