#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "core/data/LoadableRepository.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"

namespace core {

// The base of repositories for lists and for single objects: replaces the data while other threads read it.
class DataRepository : public ILoadableRepository {
 public:
  DataRepository(const DataRepository&) = delete;
  DataRepository& operator=(const DataRepository&) = delete;
  ~DataRepository() override;

  void InitializeFrom(const JsonAbstractionSerializer& jsonAbstractionSerializer) final;
  bool Load(std::string_view text, std::optional<Hash> hash = {}) final;
  bool Save(std::ostream& stream) const final;
  std::optional<Hash> GetDataHash() const final;

 protected:
  // One version of the data. Never changes after it is published.
  struct DataStorage {
    virtual ~DataStorage() = default;
    std::optional<Hash> hash;
  };

  // The log shows files and errors under the name of this interface.
  explicit DataRepository(const std::type_info& interface);

  // Null for a text without data; throws for a text that doesn't fit the class.
  virtual std::unique_ptr<DataStorage> Read(std::string_view text,
                                            const JsonAbstractionSerializer& serializer) const = 0;
  virtual std::string Write(const DataStorage& storage, const JsonAbstractionSerializer& serializer) const = 0;

  // Null before the data is loaded.
  const DataStorage* Current() const { return _current.load(std::memory_order_acquire); }
  [[noreturn]] static void ThrowNotLoaded(std::string_view operation, engine::Error::Kind kind);
  [[noreturn]] void ThrowUnknownKey(std::string_view key) const;

 private:
  const std::string _name;
  const engine::Logger _logger;
  std::optional<JsonAbstractionSerializer> _serializer;
  std::mutex _loading;
  std::vector<std::unique_ptr<const DataStorage>> _storages;  // includes old versions, whose rows may still be in use
  std::atomic<const DataStorage*> _current = nullptr;
};

}  // namespace core
