/*
 * Tests the way from a session server's settings to a session configuration. The null server
 * activates a session with a set of keys and values, and `SessionSettings::Read` turns them into a
 * configuration or logs an error and returns nothing. Variables that shape the session have to be
 * set before `Activate`, which builds a new server on each call.
 */
#include <gtest/gtest.h>

#include "ScriptedSender.h"
#include "core/config/ConfigVarManager.h"
#include "core/serial/Serializer.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "net/Register.h"
#include "net/session/NullSessionServer.h"
#include "net/session/SessionSettings.h"

namespace net {

namespace {

class SessionTest : public testing::Test {
 protected:
  SessionTest() { RegisterConfigVars(vars); }

  // Returns the settings that the null server activates its session with.
  ISessionServer::Settings Activate() {
    ScriptedAuthSender sender;
    NullSessionServer server(json, sender);
    ISessionServer::Settings settings;
    // `listening` holds the subscription while the frames run. The callback writes to a local
    // variable, so both must live in this function.
    const auto listening =
        server.OnActiveCallback([&](const ISessionServer::Settings& s, SessionServerPlatform) { settings = s; });
    // The session isn't active yet when this returns. The callback fills `settings` during one of
    // the frames stepped below.
    server.ReadyForPlayers();
    while (settings.IsEmpty()) frames.Step();
    EXPECT_TRUE(sender.IsLoggedIn());
    return settings;
  }

  engine::TestFrames frames;
  core::ConfigVarManager vars;
  core::TypeResolver types;
  core::JsonSerializer json{types};
};

}  // namespace

TEST_F(SessionTest, NullServerActivatesASession) {
  // Comes back as `PlayersCount=5` in the session info below.
  vars.Get("game.session_server.override_players_count")->SetValue("5");
  const ISessionServer::Settings settings = Activate();
  // The null server gives neither a build id nor a platform session id. Both stay empty in the
  // text below, and the `Null` platform accepts that.
  EXPECT_EQ(settings.Count(), 4u);
  const auto configuration = SessionSettings::Read(settings, SessionServerPlatform::Null, json);
  ASSERT_TRUE(configuration);
  EXPECT_EQ(configuration->ToString(),
            "SessionId=fb35dda6-b3d4-4136-9920-cec2c963fef6;ServerPlatformSessionId=;ServerPlatform=Null;BuildId=;"
            "SessionInfo=(MapName=;PlayerLevel=1;PlayersCount=5);"
            "SessionServerInformationDto=(IpV4Address=127.0.0.1;UpdPortNumber=7979)");
}

TEST_F(SessionTest, EachOnlineRaidHasAnIdOfItsOwn) {
  vars.Get("network.meta_server_api_mode")->SetValue("online");
  // Each call activates a session on a new server. Outside online mode the id is a fixed one, as
  // the test above shows.
  const auto newId = [this] { return SessionSettings::Read(Activate(), SessionServerPlatform::Null, json)->SessionId; };
  const std::string first = newId();
  EXPECT_NE(newId(), first);
}

TEST_F(SessionTest, SettingsWithGapsAreRefused) {
  ISessionServer::Settings good = Activate();
  // Adds the two values that the null server leaves out. The check below proves that the settings
  // are complete, so each refusal in the loop comes from the one value that was changed.
  good.Set(std::string(SessionSettings::BuildIdKey), "12");
  good.Set(std::string(SessionSettings::ServerPlatformSessionIdKey), "34");
  ASSERT_TRUE(SessionSettings::Read(good, SessionServerPlatform::GameLift, json));
  struct Case {
    std::string_view key;
    const char* value;
    const char* error;
    SessionServerPlatform platform = SessionServerPlatform::GameLift;
  };
  // Blank text counts as missing, just like empty text. The session info can fail in three steps:
  // it is empty, it isn't Base64 (`?`), or it decodes but can't be read as session info (`AAAA`).
  for (const Case& c :
       {Case{SessionSettings::PublicUpdPortKey, "abc", "Server activated without upd port (updPort=abc)"},
        {SessionSettings::PublicIpV4AddressKey, " ", "Server activated without public ip"},
        {SessionSettings::SessionIdKey, "", "Server activated without session id"},
        {SessionSettings::ServerPlatformSessionIdKey, "", "Server activated without server platform session id"},
        {SessionSettings::BuildIdKey, " ", "Server activated without build id", SessionServerPlatform::PlayFab},
        {SessionSettings::SessionCookieKey, "", "Server activated without session info"},
        {SessionSettings::SessionCookieKey, "?", "Invalid Base64 string."},
        {SessionSettings::SessionCookieKey, "AAAA", "Can't deserialize session info"}}) {
    // A new capture for each case, so that the single error counted below belongs to this case.
    engine::LogCapture log;
    ISessionServer::Settings settings = good;
    settings.Set(std::string(c.key), c.value);
    EXPECT_FALSE(SessionSettings::Read(settings, c.platform, json)) << c.error;
    EXPECT_EQ(log.Count(engine::LogLevel::Error, c.error), 1) << log.Text();
  }
}

}  // namespace net
