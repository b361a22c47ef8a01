/*
 * Drives the component steps of each frame, and brings scenes and template instances from their
 * files into the running program. Load puts a state into a queue; ActivateLoaded goes through it
 * when a file is done or a held scene is allowed, and Activate moves the objects into a new Scene.
 * Instances take a similar path: a finished template leads to Finish, which makes the copy and
 * passes it to the callback or leaves it for Result. The free functions at the end forward to the
 * newest host.
 */
#include "engine/scene/SceneHost.h"

#include "engine/base/Error.h"
#include "engine/process/FrameHost.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneFile.h"
#include "engine/tasks/Workers.h"

namespace engine {

namespace {

// Returns "Harbour" for "Maps/Harbour.scene".
std::string SceneName(std::string_view path) {
  // Without a slash, rfind gives npos, and npos + 1 is 0, so the whole path stays. Only the last
  // extension goes: "Maps/v1.2.scene" gives "v1.2".
  path.remove_prefix(path.rfind('/') + 1);
  return std::string(path.substr(0, path.rfind('.')));
}

}  // namespace

SceneHost& SceneHost::Current() {
  if (SceneHost* newest = Newest<SceneHost>::Get()) return *newest;
  throw InvalidOperation("there is no scene host");
}

SceneHost::SceneHost(FrameHost& frames) {
  // An empty scene is there from the start, so new roots have a place before any file is loaded.
  _active = _scenes.emplace_back(std::make_unique<Scene>()).get();
  auto attach = [&](FrameStep step, const char* name, void (ComponentLife::*f)()) {
    _steps.push_back(frames.Attach(step, name, [this, f] { (_life.*f)(); }));
  };
  attach(FrameStep::Start, "start of components", &ComponentLife::Start);
  attach(FrameStep::Components, "components", &ComponentLife::Update);
  // Start is attached a second time, ahead of LateUpdate, for components that were added during
  // the Components step.
  attach(FrameStep::LateComponents, "start of components", &ComponentLife::Start);
  attach(FrameStep::LateComponents, "late components", &ComponentLife::LateUpdate);
  attach(FrameStep::Destruction, "destruction", &ComponentLife::DestroyDoomed);
}

// Routines end first, while the objects that they may use still exist. The objects have to go in
// this body, before the members do: the destructor of an asset instance calls SceneHost::Current()
// and changes _instances.
SceneHost::~SceneHost() {
  _routines.EndTasks();
  _life.DestroyAll(_kept._roots);
  DestroyScenes();
}

void SceneHost::Quit() {
  if (std::exchange(_isQuitting, true)) return;
  // The components are collected before the first call, so that OnQuit can change the tree without
  // disturbing the walk through it.
  std::vector<Component*> components;
  for (const SceneObject* root : Roots())
    for (auto* component : root->FindAllBelow<Component>()) components.push_back(component);
  _life.CallAll(components, "OnQuit", [](Component& each) { each.OnQuit(); });
}

// --- Scenes

struct SceneLoad::State {
  std::string path;
  SceneMode mode;
  bool isAllowed;
  bool isActive = false;
  AssetHandle<SceneFile> file;
  Subscription listening;

  // The order matters: Activate releases the file, so its state is only asked while the scene
  // isn't active.
  bool HasFailed() const { return !isActive && file.IsDone() && !file.IsSucceeded(); }
};

float SceneLoad::Progress() const {
  if (!_state) return 0;
  // Loading fills the first 0.9: a file at 0.5 gives 0.45, and a loaded scene that is held back
  // stays at 0.9 until it becomes active.
  return _state->isActive ? 1 : 0.9f * _state->file.Progress();
}
bool SceneLoad::IsDone() const {
  return _state && (_state->isActive || _state->HasFailed());
}
bool SceneLoad::HasFailed() const {
  return _state && _state->HasFailed();
}
void SceneLoad::AllowActivation() {
  if (!_state || std::exchange(_state->isAllowed, true)) return;
  // Posted rather than called, because activating a Single scene destroys the current objects, and
  // the caller may be one of them.
  PostToMain([] { SceneHost::Current().ActivateLoaded(); });
}

SceneLoad SceneHost::Load(std::string_view path, SceneMode mode, bool holdActivation) {
  auto load = std::make_shared<SceneLoad::State>();
  load->path = path;
  load->mode = mode;
  load->isAllowed = !holdActivation;
  load->file = engine::Load<SceneFile>(path);
  load->listening = load->file.OnDone([this] { ActivateLoaded(); });
  // The queue shares the state, so the scene also becomes active when the caller drops the
  // SceneLoad.
  _loads.push_back(load);
  SceneLoad result;
  result._state = std::move(load);
  return result;
}

// Failed loads leave the queue first, so they don't block others. A scene that is allowed but
// still loading holds up those behind it: with A held, B loading and C loaded, nothing happens
// until B is done; then B and C become active in this order, and A still waits.
void SceneHost::ActivateLoaded() {
  std::erase_if(_loads, [](const auto& load) { return load->HasFailed(); });
  for (size_t i = 0; i < _loads.size();) {
    const std::shared_ptr<SceneLoad::State> load = _loads[i];
    if (!load->isAllowed) {
      ++i;  // scenes behind it may overtake it
    } else if (load->file.IsDone()) {
      // Leaves the queue before Activate, whose callbacks may call Load or ActivateLoaded again.
      // The local shared_ptr keeps the state alive.
      _loads.erase(_loads.begin() + static_cast<ptrdiff_t>(i));
      Activate(*load);
    } else {
      return;
    }
  }
}

// Callbacks run in BringUpRoots, so it comes last, when the roots know their scene and the scene
// holds its file. A scene that isn't Single is added without becoming the active one.
void SceneHost::Activate(SceneLoad::State& load) {
  if (load.mode == SceneMode::Single) DestroyScenes();
  Scene& scene = *_scenes.emplace_back(std::make_unique<Scene>());
  scene._path = load.path;
  scene._name = SceneName(load.path);
  const AssetRef<SceneFile> file = load.file.Result();
  scene._file = file;
  scene._roots = file->TakeRoots();
  for (const auto& root : scene._roots) root->_scene = &scene;
  if (load.mode == SceneMode::Single) {
    _active = &scene;
    FrameClock::Get().ResetSceneTime();
  }
  load.isActive = true;
  load.file.Release();
  _life.BringUpRoots(scene._roots);
}

// Only the active scene is emptied in a loop, since that is where SceneObject::Add puts new roots.
// Kept roots aren't in _scenes and survive.
void SceneHost::DestroyScenes() {
  // Callbacks may make new roots, which have to go, too.
  while (!_active->_roots.empty()) _life.DestroyAll(_active->_roots);
  for (const auto& scene : _scenes) _life.DestroyAll(scene->_roots);
  _scenes.clear();
}

std::vector<Scene*> SceneHost::Scenes() const {
  std::vector<Scene*> scenes;
  for (const auto& scene : _scenes) scenes.push_back(scene.get());
  return scenes;
}

void SceneHost::Keep(SceneObject& root) {
  if (root._parent) throw Argument("only roots can be kept: " + root.Path());
  if (root._scene == &_kept) return;
  // Detach finds the list of siblings through _scene, so _scene may only change afterwards.
  std::unique_ptr<SceneObject> object = root.Detach();
  root._scene = &_kept;
  _kept._roots.push_back(std::move(object));
}

std::vector<SceneObject*> SceneHost::Roots() const {
  std::vector<SceneObject*> roots;
  for (const auto& scene : _scenes)
    for (const auto& root : scene->_roots) roots.push_back(root.get());
  for (const auto& root : _kept._roots) roots.push_back(root.get());
  return roots;
}

void SceneHost::LoadFirstScene(const std::string& path) {
  if (path.empty()) return;
  const SceneLoad load = Load(path, SceneMode::Single, false);
  // Wait blocks until the file is done. The call after it activates the scene if the OnDone
  // listener hasn't done so yet; otherwise it has left the queue.
  load._state->file.Wait();
  ActivateLoaded();
}

// --- Instances by address

struct InstanceLoad::State {
  ~State() {
    // An object that nobody took would stay in the scene without an owner. An empty result does
    // nothing here.
    if (!isTaken) engine::ReleaseInstance(result.object);
  }

  AssetHandle<Template> asset;
  Subscription listening;
  Ref<SceneObject> parent;
  bool hasParent = false;
  Place place = Place::Local;
  AnyRef receiver;
  std::function<void(InstanceResult)> callback;
  InstanceResult result;
  bool isDone = false;
  bool isTaken = false;  // the caller knows the result, and owns the object
};

bool InstanceLoad::IsDone() const {
  return _state && _state->isDone;
}

InstanceResult InstanceLoad::Result() const {
  if (!_state) return {};
  // Asking before the end takes nothing; asking after it makes the caller the owner, so the state
  // no longer releases the object.
  _state->isTaken = _state->isDone;
  return _state->result;
}

void InstanceLoad::OnDone(const RefTarget* receiver, std::function<void(InstanceResult)> f) {
  if (!_state) throw InvalidOperation("no instance is being loaded");
  _state->receiver = AnyRef(receiver);
  _state->callback = std::move(f);
  if (!_state->isDone) return;
  // A late callback is posted, so it doesn't run inside OnDone. If the last InstanceLoad is gone
  // by then, the callback is dropped and the state's destructor releases the object.
  PostToMain([weak = std::weak_ptr(_state)] {
    const auto state = weak.lock();
    if (!state) return;
    state->isTaken = true;
    if (state->receiver) {
      state->callback(state->result);
    } else {
      engine::ReleaseInstance(state->result.object);
    }
  });
}

SceneObject* SceneHost::Instantiate(const AssetRef<Template>& source, SceneObject* parent, const Place& place,
                                    const Prepare& prepare) {
  return engine::Instantiate(*source, parent, place, [&](SceneObject& copy) {
    copy._isAssetInstance = true;
    // Keeps the template, and with it the assets that the copy uses, until the copy's destructor
    // calls ForgetInstance.
    _instances[copy.InstanceId()] = source;
    if (prepare) prepare(copy);
  });
}

InstanceLoad SceneHost::Instantiate(std::string_view address, Ref<SceneObject> parent, const Place& place) {
  InstanceLoad load;
  load._state = std::make_shared<InstanceLoad::State>();
  InstanceLoad::State& state = *load._state;
  state.asset = engine::Load<Template>(address);
  state.parent = parent;
  // Compares identities, so a parent that is already gone still counts. Finish then makes no
  // object instead of an unwanted root.
  state.hasParent = parent != Ref<SceneObject>();
  state.place = place;
  // The listener holds the state weakly: dropping the InstanceLoad before the end means that no
  // copy is made.
  state.listening = state.asset.OnDone([this, weak = std::weak_ptr(load._state)] {
    if (const auto held = weak.lock()) Finish(*held);
  });
  return load;
}

void SceneHost::Finish(InstanceLoad::State& load) {
  load.isDone = true;
  // With the receiver gone, nobody would take the copy, so none is made.
  if (load.callback && !load.receiver) return load.asset.Release();
  const AssetRef<Template> asset = load.asset.Result();
  SceneObject* parent = load.parent.Get();
  if (asset && (parent || !load.hasParent))
    Instantiate(asset, parent, load.place, [&](SceneObject& copy) { load.result = {true, &copy}; });
  // The handle can go now, as _instances holds the template for a copy that was made.
  load.asset.Release();
  if (!load.callback) return;
  // Set before the call, since the callback becomes the owner. A failed load also gets here, with
  // the default result.
  load.isTaken = true;
  load.callback(load.result);
}

// Refuses objects that weren't made by SceneHost::Instantiate, and leaves them alive.
bool SceneHost::ReleaseInstance(SceneObject& object) {
  if (!object._isAssetInstance) return false;
  Destroy(&object);
  return true;
}

SceneObject* Instantiate(const AssetRef<Template>& source, SceneObject* parent, const Place& place,
                         const Prepare& prepare) {
  return SceneHost::Current().Instantiate(source, parent, place, prepare);
}

InstanceLoad InstantiateAsync(std::string_view address, Ref<SceneObject> parent, const Place& place) {
  return SceneHost::Current().Instantiate(address, parent, place);
}

bool ReleaseInstance(Ref<SceneObject> instance) {
  SceneObject* object = instance.Get();
  return object && SceneHost::Current().ReleaseInstance(*object);
}

TaskOwner& GlobalRoutines() {
  return SceneHost::Current().Routines();
}

}  // namespace engine
