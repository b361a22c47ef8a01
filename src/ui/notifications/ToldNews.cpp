/*
 * Keeps the list of told notes as JSON text under one key of the shared key-value store: Load
 * reads it back, and Save writes the whole list over it.
 */
#include "ui/notifications/ToldNews.h"

#include "core/events/NotificationData.h"
#include "engine/files/KeyValues.h"
#include "engine/log/Log.h"
#include "engine/serial/Json.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("ToldNews");
static constexpr std::string_view kKey = "told-news";

void ToldNews::Note::Describe(engine::TypeBuilder<Note>& t) {
  t.Field("Reason", &Note::Reason);
  t.Field("Description", &Note::Description);
}

void ToldNews::Describe(engine::TypeBuilder<ToldNews>& t) {
  t.Field("Notes", &ToldNews::Notes);
}

ToldNews ToldNews::Load() {
  ToldNews news;
  const std::string text = engine::KeyValues::Shared().GetText(kKey);
  if (text.empty()) return news;
  try {
    news = engine::FromJson<ToldNews>(text, engine::JsonOptions::Meta());
    // A note whose Reason came back null is dropped, so the list that Load returns has a reason in
    // each note.
    std::erase_if(news.Notes, [](const Note& note) { return !note.Reason; });
  } catch (const engine::JsonError& e) {
    // A JsonError leaves the parsing before news is assigned, so the list is still empty here and
    // is returned that way.
    kLog.Error(e, "Can't read what was told, tell it again");
  }
  return news;
}

void ToldNews::Save() const {
  engine::KeyValues& values = engine::KeyValues::Shared();
  values.Set(kKey, engine::ToJson(*this, engine::JsonOptions::Meta()));
  values.Save();
}

}  // namespace ui
