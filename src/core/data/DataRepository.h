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

// What repositories of lists and of single objects have in common: how data is replaced while others read it.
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
  // Never changed once it is published.
  struct DataStorage {
    virtual ~DataStorage() = default;
    std::optional<Hash> hash;
  };

  // Files and errors are logged under the name of that interface.
  explicit DataRepository(const std::type_info& interface);

  // Null for a text without data; throws for one that doesn't fit.
  virtual std::unique_ptr<DataStorage> Read(std::string_view text,
                                            const JsonAbstractionSerializer& serializer) const = 0;
  virtual std::string Write(const DataStorage& storage, const JsonAbstractionSerializer& serializer) const = 0;

  // Null before the first load.
  const DataStorage* Current() const { return _current.load(std::memory_order_acquire); }
  [[noreturn]] static void ThrowNotLoaded(std::string_view operation, engine::Error::Kind kind);
  [[noreturn]] void ThrowUnknownKey(std::string_view key) const;

 private:
  const std::string _name;
  const engine::Logger _logger;
  std::optional<JsonAbstractionSerializer> _serializer;
  std::mutex _loading;
  std::vector<std::unique_ptr<const DataStorage>> _storages;  // the older ones, too: somebody may still use their rows
  std::atomic<const DataStorage*> _current = nullptr;
};

}  // namespace core
