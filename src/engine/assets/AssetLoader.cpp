/*
 * Takes each asset through a read on a worker, a finish on the main thread that may repeat, and
 * the notice to listeners. Find returns a living slot or begins a new one, whose Read sets isRead;
 * from then on the slot belongs to the main thread. Continue calls Finish until nothing that it
 * asked for is pending, and Complete then continues the slots that waited for this one. The map
 * holds slots weakly, so handles and needing assets decide how long an asset lives. Wait drives
 * the same steps while it blocks the caller.
 */
#include "engine/assets/AssetLoader.h"

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/tasks/Workers.h"

namespace engine {

namespace {

using detail::AssetListener;
using detail::AssetNeed;
using detail::AssetSlot;

const Logger kLog = Logger::Get("Assets");

void Tell(const AssetListener& listener) {
  if (!listener.isAlive || listener.request.expired()) return;
  try {
    // An exception ends here, so that the other listeners and the waiting assets still get their
    // turn.
    listener.call();
  } catch (...) {
    kLog.Error(std::current_exception(), "A listener to a load failed");
  }
}

void TellLater(const std::weak_ptr<AssetListener>& listener) {
  PostToMain([listener] {
    if (const auto held = listener.lock()) Tell(*held);
  });
}

std::shared_ptr<Asset> MakeByType(const TypeInfo& type, AssetFile&) {
  std::unique_ptr<Asset> asset = type.Create<Asset>();
  if (!asset) throw Argument(std::string(type.Name()) + " is no class of assets");
  return asset;
}

// Returns whether one asset waits for the other, or is the same.
bool Needs(const AssetSlot& slot, const AssetSlot& other) {
  if (&slot == &other) return true;
  // The recursion ends because AssetNeeds::Get never records a need that would close a circle.
  return std::ranges::any_of(slot.needs, [&](const AssetNeed& need) { return need.slot && Needs(*need.slot, other); });
}

}  // namespace

const std::pair<const TypeInfo*, AssetService::Maker>* AssetLoader::FindMaker(const TypeInfo& type) const {
  // The first match in the order of adding wins: a maker for a derived class has to be added
  // before one for its base.
  for (const auto& maker : _makers)
    if (type.IsA(*maker.first)) return &maker;
  return nullptr;
}

std::shared_ptr<AssetSlot> AssetLoader::Find(std::string_view address, const TypeInfo& type) {
  // Classes with a common maker share their assets, whichever class is asked for.
  const auto* maker = FindMaker(type);
  const Key key(maker ? maker->first : &type, address);
  std::shared_ptr<Slot> slot;
  if (auto known = _slots.find(key); known != _slots.end()) slot = known->second.lock();
  return slot ? slot : Begin(key, type);
}

std::shared_ptr<AssetSlot> AssetLoader::Begin(const Key& key, const TypeInfo& type) {
  auto slot = std::make_shared<Slot>();
  slot->loader = this;
  slot->address = key.second;
  slot->type = &type;
  slot->file = _service.OpenFile(slot->address);
  // Without an entry, the next load of the same address finds nothing and makes its own slot.
  if (!type.HasMark(Asset::kNotShared)) _slots[key] = slot;
  const auto* family = FindMaker(type);
  // The worker gets a plain reference to the slot, which would dangle if the last handle were
  // dropped during the read.
  slot->keepsItself = slot;
  _service.RunRead(slot->address, [&read = *slot, weak = std::weak_ptr(slot), loader = weak_from_this(),
                                   maker = family ? family->second : MakeByType] {
    Read(read, maker);
    // Releases the slot also when the program ends before the posted function runs.
    std::shared_ptr<void> letGo(nullptr, [weak](void*) {
      // The deleter runs although the pointer is null, as soon as the last copy of letGo is gone.
      if (const std::shared_ptr<Slot> held = weak.lock()) held->keepsItself.reset();
    });
    PostToMain([weak, loader, letGo = std::move(letGo)]() mutable {
      const std::shared_ptr<Slot> held = weak.lock();
      letGo.reset();
      // With keepsItself released, a count of 1 means that only `held` is left: nobody wants the
      // asset any more, and the slot ends here without being finished.
      if (const auto alive = loader.lock(); alive && held && held.use_count() > 1) alive->Continue(held);
    });
  });
  return slot;
}

// Reads the asset's file, on a worker.
void AssetLoader::Read(Slot& slot, const AssetService::Maker& maker) {
  try {
    slot.asset = maker(*slot.type, *slot.file);
    slot.asset->_address = slot.address;
    slot.asset->Read(*slot.file);
  } catch (...) {
    slot.failure = std::current_exception();
  }
  // Has to come before the flag, after which this thread may no longer touch the slot.
  slot.file.reset();
  const auto isRead = slot.isRead;  // copied: the main thread may delete the slot as soon as the flag is set
  *isRead = true;
  isRead->notify_all();
}

// Finishes the asset as far as the assets that it needs are loaded.
void AssetLoader::Continue(const std::shared_ptr<Slot>& slot) {
  // Calls come from the posted function, from Wait and from completed needs, so some arrive too
  // early or after the end.
  if (slot->isDone || !*slot->isRead) return;
  while (!slot->failure) {
    // A failed need counts as done, too: Finish runs and can ask IsFailed.
    if (!std::ranges::all_of(slot->needs, [](const AssetNeed& need) { return need.IsDone(); })) return;
    const size_t before = slot->needs.size();
    AssetNeeds needs(*slot);
    try {
      slot->asset->Finish(needs);
    } catch (...) {
      slot->failure = std::current_exception();
    }
    if (needs._isPostponed && !_isBlocked && !slot->failure) {
      PostToMain([slot, loader = weak_from_this()] {
        if (const auto held = loader.lock()) held->Continue(slot);
      });
      return;
    }
    if (!needs._isPending) break;
    // Needs before this index were done at the check above, so only new ones can be pending. The
    // next round returns at that check, and Complete of a needed slot calls Continue again.
    for (size_t i = before; i < slot->needs.size(); ++i)
      if (!slot->needs[i].IsDone()) slot->needs[i].slot->neededBy.push_back(slot);
  }
  Complete(slot);
}

void AssetLoader::Complete(const std::shared_ptr<Slot>& slot) {
  slot->isDone = true;
  if (slot->failure) {
    kLog.Error(slot->failure, "Can't load {Address}", slot->address);
    slot->asset.reset();
    // Current users keep the failed slot, while the next load begins a new one.
    std::erase_if(_slots, [&](const auto& entry) { return entry.second.lock() == slot; });
  }
  for (const auto& listener : std::exchange(slot->listeners, {})) {
    if (_isBlocked) {
      TellLater(listener);
    } else if (const auto held = listener.lock()) {
      Tell(*held);
    }
  }
  for (const auto& waiting : std::exchange(slot->neededBy, {}))
    if (const auto held = waiting.lock()) Continue(held);
}

void AssetLoader::Wait(const std::shared_ptr<Slot>& slot) {
  // Restores the former value instead of false, since Wait calls itself for needed assets and the
  // outer call is still blocking.
  const ScopeGuard unblock([this, before = std::exchange(_isBlocked, true)] { _isBlocked = before; });
  while (!slot->isDone) {
    if (!*slot->isRead) {
      _service.Hurry(slot->address);
      slot->isRead->wait(false);
    }
    slot->keepsItself.reset();
    Continue(slot);
    // Uses an index and a copied pointer because the inner Wait can continue this slot, whose
    // Finish may then add needs and move the vector's elements.
    for (size_t i = 0; i < slot->needs.size() && !slot->isDone; ++i)
      if (const std::shared_ptr<Slot> needed = slot->needs[i].slot) Wait(needed);
  }
}

void AssetLoader::Listen(Slot& slot, const std::shared_ptr<AssetListener>& listener) {
  if (slot.isDone) {
    TellLater(listener);
  } else {
    slot.listeners.push_back(listener);
  }
}

bool AssetLoader::IsLoaded(std::string_view address, const TypeInfo& type) const {
  const auto* maker = FindMaker(type);
  const auto known = _slots.find(Key(maker ? maker->first : &type, address));
  const auto slot = known == _slots.end() ? nullptr : known->second.lock();
  return slot && slot->isDone;
}

void AssetLoader::Tidy() {
  std::erase_if(_slots, [](const auto& entry) { return entry.second.expired(); });
}

// Counts the asset's own file as one half, the assets that it needs as the other.
float detail::AssetSlot::Progress() const {
  if (isDone) return 1;
  if (!*isRead) return 0;
  float needed = 0;
  for (const AssetNeed& need : needs) needed += need.slot ? need.slot->Progress() : 1;
  // With the file read and two needs, one done and one at 0.5, this is 0.5 + 0.5 * 1.5 / 2 =
  // 0.875.
  return 0.5f + (needs.empty() ? 0 : 0.5f * needed / static_cast<float>(needs.size()));
}

// --- What an asset needs

AnyAssetRef AssetNeeds::Get(std::string_view address, const TypeInfo& type) {
  const auto isSame = [&](const AssetNeed& need) { return need.type == &type && need.address == address; };
  auto need = std::ranges::find_if(_slot.needs, isSame);
  if (need == _slot.needs.end()) {
    std::shared_ptr<AssetSlot> needed = _slot.loader->Find(address, type);
    // Two assets that need each other would wait forever. The need is recorded without a slot
    // instead, which counts as done and failed.
    if (Needs(*needed, _slot)) {
      kLog.Error("{Address} needs {Other}, which needs it, too", _slot.address, address);
      needed = nullptr;
    }
    need = _slot.needs.insert(need, {std::string(address), &type, std::move(needed)});
  }
  if (!need->IsDone()) _isPending = true;
  return need->slot ? need->slot->Result() : AnyAssetRef();
}

bool AssetNeeds::IsFailed(std::string_view address, const TypeInfo& type) const {
  for (const AssetNeed& need : _slot.needs)
    if (need.type == &type && need.address == address) return need.IsDone() && !(need.slot && need.slot->asset);
  return false;
}

}  // namespace engine
