/*
 * Bundles an AnalyticManager with the services and events it is built on, so a test supplies only
 * an account manager.
 */
#pragma once

#include "battle/client/services/AnalyticManager.h"
#include "battle/client/services/AppsFlyerManager.h"
#include "battle/client/services/FacebookManager.h"
#include "core/events/EventManager.h"
#include "engine/services/Attribution.h"
#include "engine/services/SocialLogin.h"

namespace battle {

// Analytics that send no data.
struct QuietAnalytics {
  explicit QuietAnalytics(const net::AccountManager& accountManager)
      : Manager(analytics, events, accountManager, facebook, appsFlyer) {}

  core::EventManager events;
  engine::NoAnalytics analytics;
  engine::NoSocialLogin social;
  engine::NoAttribution attribution;
  FacebookManager facebook{social};
  AppsFlyerManager appsFlyer{attribution};
  // Declared last: it takes the members above in its constructor, and is destroyed before them.
  AnalyticManager Manager;
};

}  // namespace battle
