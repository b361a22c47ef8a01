/*
 * Gives callers handles to loads and gives the loader its files and threads. Load asks the loader
 * for a slot, and the loader comes back through OpenFile and RunRead. A handle's request owns the
 * slot and the subscriptions of waiting coroutines, so releasing it lets go of both.
 */
#include "engine/assets/AssetService.h"

#include <istream>

#include "engine/assets/AssetLoader.h"
#include "engine/base/Error.h"
#include "engine/files/Files.h"
#include "engine/tasks/Workers.h"

namespace engine {

namespace {

// An asset's file, found through a catalog.
class CatalogFile final : public AssetFile {
 public:
  // An unknown address leaves `_entry` null; the error only comes with the read, where the loader
  // keeps it as the load's failure.
  CatalogFile(const std::string& address, std::shared_ptr<const Catalog> catalog)
      : AssetFile(address), _catalog(std::move(catalog)), _entry(_catalog->Find(address)) {}

  std::vector<uint8_t> Bytes() override {
    std::optional<std::vector<uint8_t>> bytes = _entry ? ReadBytes(_entry->folder, _entry->file) : std::nullopt;
    if (!bytes) throw std::runtime_error("there is no such file");
    return std::move(*bytes);
  }
  std::vector<uint8_t> First(size_t count) override {
    const std::unique_ptr<std::istream> stream = _entry ? OpenRead(_entry->folder, _entry->file) : nullptr;
    if (!stream) throw std::runtime_error("there is no such file");
    std::vector<uint8_t> bytes(count);
    stream->read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(count));
    // Shortens the buffer to what was there: asking for 100 bytes of a 40-byte file returns 40.
    bytes.resize(static_cast<size_t>(stream->gcount()));
    return bytes;
  }

 private:
  // Keeps alive the catalog that `_entry` points into, even when SetCatalog replaces the service's
  // catalog before the file is read.
  std::shared_ptr<const Catalog> _catalog;
  const CatalogEntry* _entry;
};

}  // namespace

// --- Handles

AnyAssetHandle::AnyAssetHandle(std::shared_ptr<detail::AssetRequest> request) : _request(std::move(request)) {}
AnyAssetHandle::~AnyAssetHandle() = default;

void AnyAssetHandle::Release() {
  _request.reset();
}

bool AnyAssetHandle::IsDone() const {
  return _request && _request->slot->isDone;
}

bool AnyAssetHandle::IsSucceeded() const {
  return static_cast<bool>(AnyResult());
}

AnyAssetRef AnyAssetHandle::AnyResult() const {
  return _request ? _request->slot->Result() : AnyAssetRef();
}

float AnyAssetHandle::Progress() const {
  return _request ? _request->slot->Progress() : 0;
}

Subscription AnyAssetHandle::OnDone(std::function<void()> f) {
  if (!_request) throw InvalidOperation("nothing is being loaded");
  auto listener = std::make_shared<detail::AssetListener>();
  listener->call = std::move(f);
  // Only a weak reference, as is the slot's to the listener: a subscription alone doesn't keep the
  // request alive.
  listener->request = _request;
  _request->slot->loader->Listen(*_request->slot, listener);
  // Taken before `listener` is moved from in the next line.
  std::atomic<bool>* alive = &listener->isAlive;
  return Subscription({std::move(listener), alive});
}

Task<void> AnyAssetHandle::Finished() {
  TaskSource<> source;
  Task<> task = source.GetTask();
  // The request holds the subscription, so the source isn't kept by the caller but goes when the
  // request ends.
  _request->subscriptions.push_back(OnDone([source = std::move(source)]() mutable { source.TrySet(); }));
  return task;
}

void AnyAssetHandle::Wait() {
  if (_request) _request->slot->loader->Wait(_request->slot);
}

// --- The service

AssetService& AssetService::Current() {
  if (AssetService* newest = Newest<AssetService>::Get()) return *newest;
  throw InvalidOperation("there is no asset service");
}

AssetService::AssetService(Catalog catalog)
    : _catalog(std::make_shared<const Catalog>(std::move(catalog))), _loader(std::make_shared<AssetLoader>(*this)) {}

AssetService::~AssetService() = default;

void AssetService::SetCatalog(Catalog catalog) {
  _catalog = std::make_shared<const Catalog>(std::move(catalog));
}

AnyAssetHandle AssetService::Load(std::string_view address, const TypeInfo& type) {
  // Each call makes its own request, even when the slot is shared, so releasing one handle leaves
  // the others' loads alone.
  return AnyAssetHandle(std::make_shared<detail::AssetRequest>(_loader->Find(address, type)));
}

void AssetService::AddMaker(const TypeInfo& family, Maker maker) {
  _loader->AddMaker(family, std::move(maker));
}

bool AssetService::IsLoaded(std::string_view address, const TypeInfo& type) const {
  return _loader->IsLoaded(address, type);
}

void AssetService::Tidy() {
  _loader->Tidy();
}

std::unique_ptr<AssetFile> AssetService::OpenFile(const std::string& address) {
  return std::make_unique<CatalogFile>(address, _catalog);
}

void AssetService::RunRead(const std::string&, std::function<void()> read) {
  RunOnWorker(std::move(read));
}

}  // namespace engine
