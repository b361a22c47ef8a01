/*
 * Loads, publishes and saves the data of a repository, while derived classes turn it from and into
 * text. InitializeFrom has to come before Load and Save. Each successful Read gives a new storage,
 * which Load appends to _storages and then makes current with one atomic store, so readers need no
 * lock. Load and Save log exceptions and return false instead of passing them on.
 */
#include "core/data/DataRepository.h"

#include <exception>
#include <ostream>
#include <utility>

#include "engine/base/Text.h"
#include "engine/log/ReadableName.h"

namespace core {

namespace {

// Returns the name of the interface without its leading "I".
std::string NameOf(const std::type_info& interface) {
  // Drops the first character whatever it is, so the interface's name has to begin with "I".
  return engine::SimpleClassName(interface).substr(1);
}

}  // namespace

DataRepository::DataRepository(const std::type_info& interface)
    : _name(NameOf(interface)), _logger(engine::Logger::Get(_name)) {}

DataRepository::~DataRepository() = default;

void DataRepository::InitializeFrom(const JsonAbstractionSerializer& jsonAbstractionSerializer) {
  _serializer.emplace(jsonAbstractionSerializer);
}

// After a failure the data loaded before stays current.
bool DataRepository::Load(std::string_view text, std::optional<Hash> hash) {
  try {
    if (!_serializer) throw engine::InvalidOperation("The repository was given no serializer");
    if (engine::TrimBlanks(text).empty()) throw engine::Error("The file is empty");
    std::unique_ptr<DataStorage> storage = Read(text, *_serializer);
    // A text without data counts as success, but leaves the current data and its hash as they
    // were.
    if (!storage) return true;
    // The hash must be set before the storage is published, because readers may use it from then
    // on without a lock.
    storage->hash = std::move(hash);
    // The lock covers only the appending and publishing, not the reading of the text. If two
    // threads load at once, the one that gets here last provides the current data.
    std::lock_guard lock(_loading);
    // The release store pairs with the acquire load in Current(), so a reader that sees the
    // pointer also sees the finished storage.
    _current.store(_storages.emplace_back(std::move(storage)).get(), std::memory_order_release);
    return true;
  } catch (const std::exception& exception) {
    _logger.Error(exception, "Can't load {RepositoryName} from {FilePath}", _name, FilePath());
    return false;
  }
}

bool DataRepository::Save(std::ostream& stream) const {
  try {
    const DataStorage* storage = Current();
    if (!storage || !_serializer) throw engine::InvalidOperation("There is no data");
    const std::string text = Write(*storage, *_serializer);
    if (!stream.write(text.data(), static_cast<std::streamsize>(text.size())))
      throw engine::Error("The stream takes no more");
    return true;
  } catch (const std::exception& exception) {
    _logger.Error(exception, "Can't save {RepositoryName}", _name);
    return false;
  }
}

std::optional<ILoadableRepository::Hash> DataRepository::GetDataHash() const {
  const DataStorage* storage = Current();
  // An empty result means either that nothing is loaded or that the data was loaded without a
  // hash.
  return storage ? storage->hash : std::nullopt;
}

void DataRepository::ThrowNotLoaded(std::string_view operation, engine::Error::Kind kind) {
  throw engine::Error("Load data before calling " + std::string(operation) + "!", kind);
}

void DataRepository::ThrowUnknownKey(std::string_view key) const {
  // typeid(*this) names the derived class, unlike _name, which comes from the interface.
  throw engine::Error("Repository does not contain key (repositoryType=" + engine::ReadableName(typeid(*this).name()) +
                          ";keyValue=" + std::string(key) + ")",
                      engine::Error::Kind::KeyNotFound);
}

}  // namespace core
