/*
 * Pins down how config variables and command line options turn text into values. A ConfigVar keeps
 * its text and offers it as integer, float and switch; ConfigVarManager registers variables
 * through the caller's pointers, loads lines of key=value and saves them again. Input that doesn't
 * fit falls back to zero, false or a default, and the manager's complaints go to the log, which
 * the tests count.
 */
#include <gtest/gtest.h>

#include "core/config/CommandLineArgumentsParser.h"
#include "core/config/ConfigVarManager.h"
#include "engine/testing/LogCapture.h"

namespace core {

using engine::LogCapture;
using engine::LogLevel;

TEST(ConfigVar, ReadsItsTextAsNumberAndSwitch) {
  ConfigVar configVar("a", "", "");
  struct Case {
    const char* text;
    int32_t asInt;
    float asFloat;
    bool asBool;
  };
  // The whole text has to fit the type, so 300.0 is no integer and gives 0. Spaces around a number
  // are accepted, but the switch needs exactly true. 99999999999 exceeds 32 bits and gives 0
  // instead of the nearest limit.
  for (const Case& c : {Case{"300.0", 0, 300, false},
                        {"1,5", 0, 0, false},
                        {"1e3", 0, 1000, false},
                        {"45 ", 45, 45, false},
                        {" +7", 7, 7, false},
                        {"true", 0, 0, true},
                        {"true ", 0, 0, false},
                        {"True", 0, 0, false},
                        {"99999999999", 0, 1e11f, false},
                        {"", 0, 0, false}}) {
    configVar.SetValue(c.text);
    EXPECT_EQ(configVar.IntValue(), c.asInt) << c.text;
    EXPECT_EQ(configVar.FloatValue(), c.asFloat) << c.text;
    EXPECT_EQ(configVar.BoolValue(), c.asBool) << c.text;
  }
}

TEST(ConfigVarManager, RefusedVariablesWorkWithoutTheFile) {
  LogCapture log;
  // Must outlive the manager, which sets a registered pointer back to null when it is destroyed.
  ConfigVar *speed = nullptr, *again = nullptr, *misnamed = nullptr;
  {
    ConfigVarManager manager;
    manager.RegisterConfigVar(speed, {"ai.speed", "1"});
    // A refused variable still works with its default, but loading doesn't reach it: again stays
    // at 2 while speed becomes 5.
    manager.RegisterConfigVar(again, {"ai.speed", "2"});
    manager.RegisterConfigVar(misnamed, {"Ai", "3"});
    // The pointer is already set, so this is refused and speed remains ai.speed.
    manager.RegisterConfigVar(speed, {"ai.other", "4"});
    manager.Load("ai.speed=5\nAi=6");

    EXPECT_EQ(speed->IntValue(), 5);
    EXPECT_EQ(again->IntValue(), 2);
    EXPECT_EQ(misnamed->IntValue(), 3);
    EXPECT_EQ(manager.ConfigVars().Count(), 1u);
  }
  EXPECT_EQ(speed, nullptr);
  EXPECT_EQ(log.Count(LogLevel::Error, "Trying to register cvar ai.speed twice"), 1);
  EXPECT_EQ(log.Count(LogLevel::Error, "Trying to register cvar with invalid name Ai"), 1);
  EXPECT_EQ(log.Count(LogLevel::Error, "should not be initialized from code"), 1);
  EXPECT_EQ(log.Count(LogLevel::Warn, "Missing Ai cvar"), 1);
}

TEST(ConfigVarManager, ReadsAndWritesLines) {
  LogCapture log;
  ConfigVar *url = nullptr, *empty = nullptr;
  ConfigVarManager manager;
  manager.RegisterConfigVar(url, {"url", "x"});
  manager.RegisterConfigVar(empty, {"empty", "1"});

  // The byte order mark is skipped, and the first = splits a line, so url becomes "a=b c " with
  // its trailing space. A leading space belongs to the key, which makes " url" an unknown
  // variable.
  manager.Load("\xEF\xBB\xBFurl=first\r\nno pair\r\n\r\nempty=\r\n url=blank\r\nurl=a=b c ");
  // The repeated key would bring the warning that quotes both values; this value must not reach
  // the log.
  ConfigVarManager::LoadKeyValuePairs("server_key=hush\nserver_key=hush");

  EXPECT_EQ(manager.Save(), "url=a=b c \nempty=\n");
  EXPECT_EQ(log.Count(LogLevel::Warn, "Value with url already defined as first, new value is a=b c "), 1);
  EXPECT_EQ(log.Count(LogLevel::Warn, "Missing  url cvar"), 1);
  EXPECT_EQ(log.Text().find("hush"), std::string::npos);
  manager.ResetAllToDefault();
  EXPECT_EQ(manager.Save(), "url=x\nempty=1\n");
}

TEST(CommandLineArgumentsParser, PairsOptionsWithValues) {
  const std::vector<std::string> arguments = {"game", "--client", "--num_clients", "2", "--port", "-1", "--map",
                                              "a",    "b",        "--map"};
  const CommandLineArgumentsParser parser(arguments);

  EXPECT_TRUE(parser.Has("--client"));
  EXPECT_FALSE(parser.Has("game"));
  EXPECT_EQ(parser.GetAsInt("--num_clients", 1), 2);
  // -1 starts with a dash and counts as an option, so --port has no value. Get returns the empty
  // text, while GetAsInt falls back to 7.
  EXPECT_EQ(parser.Get("--port", "7"), "");
  EXPECT_EQ(parser.GetAsInt("--port", 7), 7);
  EXPECT_TRUE(parser.Has("-1"));
  // The last --map wins, although it has no value.
  EXPECT_EQ(parser.Get("--map", "default"), "");
  EXPECT_EQ(parser.Get("--server", "none"), "none");
}

}  // namespace core
