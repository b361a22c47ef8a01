// Members of design data that no class has.

#include <algorithm>
#include <cstdio>
#include <optional>

#include "Design.h"
#include "app/Register.h"
#include "core/data/LoadableRepository.h"
#include "engine/base/Text.h"
#include "engine/files/Files.h"
#include "engine/scope/Scope.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/serial/JsonTree.h"
#include "engine/types/FieldInfo.h"

namespace {

using Form = engine::ValueKind::Form;

// Sees every value that a repository reads, and stops the reading, which tells the place, at one with members that its
// class doesn't have. Reading the same text again goes on behind it.
class MemberCheck final : public engine::IJsonValueReader {
 public:
  // For a new text: values are checked from the first one on again.
  void Begin() { _faults = 0; }
  // For another pass over the same text: counting starts over, but _faults stays, so that the pass
  // gets beyond the last fault.
  void ReadAgain() {
    _values = 0;
    _isStopped = false;
  }
  bool IsStopped() const { return _isStopped; }

  // False leaves the value to the usual reading, so this only watches and never fills anything in.
  bool Read(const engine::ValueKind& kind, void*, const engine::JsonNode& node) override {
    // Values of every kind are counted, so that the numbers agree from pass to pass. After a fault
    // at value 7, the next pass lets 1 to 7 through and checks from 8 on.
    if (++_values <= _faults || node.GetKind() != engine::JsonNode::Kind::Object) return false;
    const engine::TypeInfo* type = TypeOf(kind, node);
    if (!type) return false;
    std::string unknown;
    for (const engine::JsonMember& member : node.Members()) {
      if (member.name == "$type" || std::ranges::count(type->Fields(), member.name, &engine::FieldInfo::name)) continue;
      unknown.append(unknown.empty() ? "" : ", ").append(member.name);
    }
    if (unknown.empty()) return false;
    // Has to be set before the throw, or the next pass would stop at the same value again.
    _faults = _values;
    _isStopped = true;
    throw engine::JsonError(std::string(type->Name()) + " has no member " + unknown);
  }

 private:
  // Gives the type whose fields the members are compared with. A "$type" in the data goes before
  // the declared type, as a pointer may hold a derived class. Null, for an unknown type or for Any
  // without "$type", means that the value isn't checked.
  static const engine::TypeInfo* TypeOf(const engine::ValueKind& kind, const engine::JsonNode& node) {
    if (kind.form != Form::Record && kind.form != Form::Pointer && kind.form != Form::Any) return nullptr;
    if (const std::optional<engine::JsonNode> named = node.Find("$type")) {
      // The id may be written as a number or as text with digits; other text gives no type.
      const std::optional<uint64_t> id = named->AsText() ? engine::ParseUInt64(*named->AsText())
                                                         : std::optional<uint64_t>(named->AsInt64().value_or(0));
      return id ? engine::TypeRegistry::Shared().FindById(static_cast<uint16_t>(*id)) : nullptr;
    }
    return kind.form == Form::Any ? nullptr : &kind.type();
  }

  int _values = 0;
  int _faults = 0;  // the value at which the last one was
  bool _isStopped = false;
};

}  // namespace

MembersReport CheckMembers(const std::string& folder) {
  engine::ScopeBuilder builder(nullptr);
  app::RegisterRepositories(builder);
  const auto scope = builder.Build();
  MemberCheck check;
  core::JsonAbstractionSerializer serializer{core::TypeResolver(), core::JsonAbstractionSerializer::Form::DesignData};
  serializer.SetValueReader(&check);
  MembersReport report;
  for (core::ILoadableRepository* repository : scope->GetAll<core::ILoadableRepository>()) {
    const std::string file = "Repositories/" + std::string(repository->FilePath());
    const std::optional<std::string> text = engine::ReadText(folder, file);
    ++report.files;
    if (!text) {
      ++report.errors;
      std::printf("%s is missing\n", file.c_str());
      continue;
    }
    repository->InitializeFrom(serializer);
    check.Begin();
    // Each object with unknown members stops one pass. With two such objects the text is loaded
    // three times: two passes stop and count an error each, and the third runs to the end. It adds
    // one more only if Load fails for another reason.
    do {
      check.ReadAgain();
      report.errors += !repository->Load(*text);
    } while (check.IsStopped());
  }
  return report;
}
