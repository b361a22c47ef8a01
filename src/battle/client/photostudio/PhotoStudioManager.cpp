/*
 * Hands out item icons from a cache and runs the tasks that make missing ones. SetItemIcon looks
 * for the item's configuration hash first among the kept icons, then among the tasks, and
 * otherwise starts a new task. Update moves the tasks on, and Keep stores an icon under its hash
 * for later requests. RegisterConfigVars has to run before a manager is constructed, since the
 * constructor reads a variable through one of the pointers above.
 */
#include "battle/client/photostudio/PhotoStudioManager.h"

#include <vector>

#include "battle/client/photostudio/ImageCreationTask.h"
#include "core/config/ConfigVarManager.h"
#include "engine/log/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderFeature.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Project.h"
#include "engine/ui/Canvas.h"
#include "items/model/Item.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("PhotoStudioManager");

core::ConfigVar* _maxConcurrentTasks;
core::ConfigVar* _forcePotTextures;
core::ConfigVar* _smallItemsScale;

}  // namespace

void PhotoStudioManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_maxConcurrentTasks,
                         {"photo_studio.max_concurrent_tasks", "4", "Specify how many tasks can be run in parallel"});
  vars.RegisterConfigVar(_forcePotTextures,
                         {"photo_studio.force_pot_textures", "false", "Force generation of power of two textures"});
  vars.RegisterConfigVar(_smallItemsScale, {"photo_studio.small_items_scale", "1.7",
                                            "Specify scale value for small items to improve rendering quality"});
}

PhotoStudioManager::PhotoStudioManager(PhotoStudioRoot& root)
    : _photoStudioRoot(&root),
      _photoStudioLayer(engine::FindLayer("PhotoStudio")),
      _supportNpotTextures(!_forcePotTextures->BoolValue()) {
  if (!root.RenderFeatureToDisable().empty()) _postEffect = engine::FindFeature(root.RenderFeatureToDisable());
  engine::Camera& camera = *root.PhotoStudioCamera()->Camera();
  // The size is read before the camera gets this texture as its target, so it is that of the
  // camera's former output.
  _renderTexture = std::make_shared<const engine::RenderTexture>(camera.PixelWidth(), camera.PixelHeight(), 24);
  camera.SetTarget(_renderTexture);
  camera.SetEnabled(false);
  kLog.Debug("NPOT SUPPORT: {Value}", "Full");
}

PhotoStudioManager::~PhotoStudioManager() = default;

float PhotoStudioManager::SmallItemsScale() {
  return _smallItemsScale->FloatValue();
}

engine::RenderFeature* PhotoStudioManager::PostEffect() const {
  return _postEffect.Get();
}

void PhotoStudioManager::LinkBaseCanvas(const engine::Canvas& canvas) {
  _baseCanvasRectTransform = &canvas.GetRect();
}

const engine::RectTransform* PhotoStudioManager::BaseCanvasRectTransformLink() const {
  return _baseCanvasRectTransform.Get();
}

void PhotoStudioManager::SetItemIcon(const items::Item* item, IIconListener& itemView, bool recursive) {
  // Ends the view's earlier request even when the item is null, so a reused view doesn't get the
  // icon of its former item.
  CancelRequestForItemView(itemView);
  if (!item) return;
  const int32_t hash = item->GetConfigurationHash(recursive);
  itemView.ItemConfigurationHash = hash;
  if (const auto known = _itemSpriteCache.find(hash); known != _itemSpriteCache.end())
    return itemView.SetItemIcon(known->second);
  if (const auto task = _taskMap.Find(hash)) {
    if ((*task)->TryAddItemView(itemView)) return;
    // A finished task can stay in the map until Update removes it. It takes no more views, so a
    // new task replaces it.
    _taskMap.Erase(hash);
  }
  _taskMap.Set(hash, std::make_shared<ImageCreationTask>(*this, item->shared_from_this(), itemView, recursive));
}

void PhotoStudioManager::CancelRequestForItemView(IIconListener& itemView) {
  if (!itemView.IconRequest.IsActive()) return;
  itemView.IconRequest.End();
  itemView.SetBusyIndicatorVisible(false);
}

void PhotoStudioManager::Update() {
  // Copied, because views that get their icons may request others at once.
  std::vector<std::pair<int32_t, std::shared_ptr<ImageCreationTask>>> tasks;
  // At least one task runs even if the variable is 0 or negative. With a limit of 4 and six tasks,
  // the first four in map order advance and the other two wait.
  const auto most = static_cast<size_t>(std::max(_maxConcurrentTasks->IntValue(), 1));
  for (const auto& [hash, task] : _taskMap) {
    if (tasks.size() == most) break;
    tasks.emplace_back(hash, task);
  }
  for (const auto& [hash, task] : tasks) {
    const bool isFinished = task->Update();
    // Looks the task up again after its step, because a view that was called meanwhile may have
    // put a new task under the same hash, and that one must stay.
    const auto* present = _taskMap.Find(hash);
    if (isFinished && present && *present == task) _taskMap.Erase(hash);
  }
}

void PhotoStudioManager::Keep(int32_t configurationHash, const engine::AssetRef<engine::Sprite>& sprite,
                              int64_t bytes) {
  // An icon that is already kept wins, and the bytes of the second one are not counted.
  if (_itemSpriteCache.try_emplace(configurationHash, sprite).second) _textureMemoryCounter.Track(bytes);
}

}  // namespace battle
