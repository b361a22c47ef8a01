/*
 * Shows the player that the character was hurt. DamageOverlayController polls the provider's last
 * damage tick and turns each new value into either an arrow or an alert on the whole screen,
 * depending on whether the damage has a direction. Arrows and their source positions are held in
 * two lists with matching indexes, which have to grow and shrink together. The arrows are turned
 * again every frame while provider and camera are there, since both player and camera move.
 * OnScreenDamageView runs on a timer of its own and takes a post effect along when it is shown or
 * hidden.
 */
#include "ui/hud/DamageOverlay.h"

#include "battle/raid/hud/IHudDataProvider.h"
#include "battle/stage/camera/CameraManager.h"
#include "battle/stage/effects/Blit.h"
#include "engine/math/Vector.h"
#include "engine/process/FrameClock.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/UiTweens.h"
#include "ui/framework/animation/AlertGridAnimator.h"

namespace ui {

using engine::Vec3;

// --- DamageDirectionView

void DamageDirectionView::Describe(engine::TypeBuilder<DamageDirectionView>& t) {
  t.Base<BaseView>();
  t.Field("_images", &DamageDirectionView::_images);
  t.Field("_lifetime", &DamageDirectionView::_lifetime);
  t.Field("_fadeInTime", &DamageDirectionView::_fadeInTime);
  t.Field("_fadeInPause", &DamageDirectionView::_fadeInPause);
  t.Field("_fadeOutPause", &DamageDirectionView::_fadeOutPause);
}

void DamageDirectionView::OnCreate() {
  // The colours are read before the first fade, because fading changes the alpha of the images and
  // InitializeFrom needs the original value to fade back to.
  for (const auto& image : _images) _imagesColors.push_back(image->GetColor());
}

void DamageDirectionView::InitializeFrom() {
  GetTransform().SetLocalPosition({});
  // A fade that is still running would compete with the new one for the same alpha values.
  _fading.Kill();
  // Fading in and fading out each take this long. With the defaults that is 0.4 s twice, which
  // fits into the lifetime of 1 s.
  const float fadeTime = _fadeInTime * _lifetime;
  engine::Sequence sequence(this);
  // The images start to fade one after the other, and finish at the same time.
  const auto fade = [&](bool isShown, float pause) {
    engine::Sequence images(this);
    for (size_t i = 0; i < _images.size(); ++i) {
      // Each image waits longer and fades faster by the same amount. With a pause of 0.05 s and a
      // fade time of 0.4 s, the third image waits 0.1 s and fades for 0.3 s, so it ends at 0.4 s
      // like the first. The pause times the last index therefore has to stay below the fade time.
      const float delay = pause * static_cast<float>(i);
      images.Join(FadeTo(*_images[i], isShown ? _imagesColors[i].a : 0, fadeTime - delay).SetDelay(delay));
    }
    // Appending makes the fade-out wait until all images have faded in.
    sequence.Append(images);
  };
  fade(true, _fadeInPause);
  fade(false, _fadeOutPause);
  _fading = sequence.Play();
}

void DamageDirectionView::SetAngle(float degrees) const {
  GetTransform().SetLocalRotation(engine::Quat::Euler(0, 0, degrees));
}

// --- DirectDamageDirectionsController

static Vec3 OnGround(Vec3 direction) {
  // Height is dropped, so a shot from a roof turns the arrow just like one from the street below.
  // A vertical direction becomes zero.
  return engine::NormalizeOrZero(Vec3{direction.x, 0, direction.z});
}

void DirectDamageDirectionsController::Describe(engine::TypeBuilder<DirectDamageDirectionsController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &DirectDamageDirectionsController::_view);
  t.Field("_arrows", &DirectDamageDirectionsController::_arrows);
}

void DirectDamageDirectionsController::InitializeFrom(const battle::IHudDataProvider& hudDataProvider,
                                                      const battle::ICameraManager& cameraManager) {
  _hudDataProvider = &hudDataProvider;
  if (const engine::Camera* camera = cameraManager.MainCamera()) _cameraTransform = &camera->GetTransform();
}

void DirectDamageDirectionsController::Shutdown() {
  _hudDataProvider = nullptr;
  // Both lists are emptied together, since an index into one is used for the other.
  _arrows.Clear();
  _directions.clear();
}

void DirectDamageDirectionsController::StartAlert(Vec3 damageSourcePosition) {
  auto& arrow = *_arrows.Add().FindBelow<DamageDirectionView>();
  // The entry has to exist before Turn, which looks it up by the arrow's index. Turning at once
  // makes the arrow point the right way before the next update.
  _directions.push_back({damageSourcePosition, arrow.Lifetime()});
  arrow.InitializeFrom();
  Turn(_arrows.Count() - 1);
}

void DirectDamageDirectionsController::Turn(int32_t arrow) const {
  const engine::Transform* camera = _cameraTransform.Get();
  // Without a camera, the world's forward direction serves as the direction of view.
  const Vec3 forward = OnGround(camera ? camera->Forward() : Vec3::Forward());
  const Vec3 owner = _hudDataProvider ? _hudDataProvider->GetOwnerPosition() : Vec3();
  const Vec3 direction = OnGround(_directions[static_cast<size_t>(arrow)].SourcePosition - owner);
  const float angle = engine::SignedAngle(forward, direction, Vec3::Up());
  // SetAngle counts counterclockwise, hence the minus: an angle of 90 turns the arrow a quarter
  // clockwise.
  _arrows.Get(arrow)->FindBelow<DamageDirectionView>()->SetAngle(-angle);
}

void DirectDamageDirectionsController::OnUpdate() {
  if (!_hudDataProvider || !_cameraTransform) return;
  // Going backwards, a removal shifts only entries that have already been handled.
  for (int32_t i = _arrows.Count() - 1; i >= 0; --i) {
    HitData& direction = _directions[static_cast<size_t>(i)];
    // An arrow whose time runs out in this frame is still turned once more and goes with the next
    // update.
    if (direction.LifeTime < 0) {
      _arrows.RemoveAt(i);
      _directions.erase(_directions.begin() + i);
      continue;
    }
    direction.LifeTime -= engine::FrameClock::Get().Delta();
    Turn(i);
  }
}

// --- OnScreenDamageView

void OnScreenDamageView::Describe(engine::TypeBuilder<OnScreenDamageView>& t) {
  t.Base<BaseView>().Mark(engine::Steps::kUpdate);
  t.Field("_postEffectName", &OnScreenDamageView::_postEffectName);
  t.Field("_showTime", &OnScreenDamageView::_showTime);
}

void OnScreenDamageView::OnCreate() {
  // With an empty name the effect stays unset, which the methods below allow for.
  if (!_postEffectName.empty()) _postEffect = engine::As<battle::Blit>(engine::FindFeature(_postEffectName));
}

void OnScreenDamageView::SetVisible(bool value) {
  BaseView::SetVisible(value);
  // The effect is found by name and isn't part of the view's own objects, so it has to be switched
  // along with the view.
  if (_postEffect) _postEffect->SetEnabled(value);
}

void OnScreenDamageView::OnEnable() {
  // Each time the view is enabled it gets the full show time again.
  _timer = 0;
  if (_postEffect) _postEffect->SetEnabled(true);
}

void OnScreenDamageView::OnDisable() {
  if (_postEffect) _postEffect->SetEnabled(false);
}

void OnScreenDamageView::OnUpdate() {
  _timer += engine::FrameClock::Get().Delta();
  if (_timer > _showTime) SetVisible(false);
}

// --- DamageOverlayController

void DamageOverlayController::Describe(engine::TypeBuilder<DamageOverlayController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &DamageOverlayController::_view);
  t.Field("_directDamageController", &DamageOverlayController::_directDamageController);
  t.Field("_internalDamageController", &DamageOverlayController::_internalDamageController);
}

void DamageOverlayController::InitializeFrom(const battle::IHudDataProvider& hudDataProvider,
                                             const battle::ICameraManager& cameraManager) {
  _hudDataProvider = &hudDataProvider;
  _directDamageController->InitializeFrom(hudDataProvider, cameraManager);
}

void DamageOverlayController::Shutdown() {
  _hudDataProvider = nullptr;
  _directDamageController->Shutdown();
}

void DamageOverlayController::DisableForTutorial() {
  // An alert may be on screen at this moment, so it is hidden before the flag stops further ones.
  View().SetVisible(false);
  _isTutorial = true;
}

void DamageOverlayController::OnUpdate() {
  if (_isTutorial || !_hudDataProvider) return;
  // Tick 0 means that there was no damage yet. Any other value counts if it differs from the one
  // handled last: after 120, a late 118 is shown, but 120 again is not.
  const uint32_t tick = _hudDataProvider->GetLastDamageTick();
  // Hits by other players arrive late: their tick may lie before that of the last damage.
  if (tick == 0 || tick == _lastDamageTick) return;
  _lastDamageTick = tick;
  // A direction of exactly zero marks damage that came from nowhere in particular. It gets the
  // alert grid and the screen effect instead of an arrow.
  if (_hudDataProvider->GetLastDamageDirection() == Vec3()) {
    _internalDamageController->StartAlert();
    View().SetVisible(true);
  } else {
    _directDamageController->StartAlert(_hudDataProvider->GetLastDamageSourcePosition());
  }
}

}  // namespace ui
