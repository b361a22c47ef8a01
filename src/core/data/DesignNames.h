#pragma once

#include <map>
#include <set>
#include <string>

#include "core/values/UniqueId.h"

namespace engine {
class JsonNode;
}

namespace core {

// Design data as people write it names things and texts. Programs read their ids.
//
//   "ItemTemplateId": "#Coins"       the thing with that "Name" or "Alias", or whose EditorDataComponent has that name
//   "NpcBioId": "#quartermaster"     a thing without such a name: the key of the text in its "LocalizedName"
//   "TableReference": "Items", "TableEntryReference": "coins"        the text with that key
//
// A reference first finds names within the named object that it stands in: a script its own variables. Where several
// things have the name, that of the file or of the object around them goes before it: "#item_templates/Cartridges",
// "#InitializeBot/SpawnPosition".
class DesignNames {
 public:
  // Reads "Repositories" in the folder of the sources. The texts are in "Localization" in the folder of the content.
  DesignNames(const std::string& sources, std::string content);

  // Replaces the names in a file by ids. Throws a JsonError with the line of a name that nothing has, or that several
  // things have.
  std::string WithIds(std::string json) const;

 private:
  class Replacement;

  void AddThings(const engine::JsonNode& node, const std::string& container);
  const UniqueId& FindThing(const std::string& name, const std::string& container) const;

  std::string _content;
  std::map<std::string, std::set<UniqueId>> _things;  // by their names, and by "container/name"
};

}  // namespace core
