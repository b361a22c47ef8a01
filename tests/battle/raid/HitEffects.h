/*
 * Loads the projectile resources, starts the sounds and offers both, with an object pool, through
 * one scope. The constructor steps the app until loading has finished, so the scope is ready for
 * use as soon as the object exists.
 */
#pragma once

#include "battle/rules/projectiles/ProjectilesResources.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "battletest/ProgramRepositories.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"

namespace battle {

// The services that ProjectileFxSystem and HitFxSystem need to show hits and to play their sounds.
struct HitEffects {
  HitEffects(engine::HeadlessApp& app, const ProgramRepositories& repositories)
      : app(app), resources(*repositories.GetRepository<IProjectileDataRepository>()) {
    const engine::Task<> loading = resources.LoadAsync();
    while (!loading.IsFinished()) app.Step();
    sounds.Initialize();
    engine::ScopeBuilder builder;
    builder.Instance(pool);
    builder.Instance(resources);
    builder.Instance(sounds).As<ISoundSystem>();
    scope = builder.Build();
  }

  // Instances in use are all pooled instances of the effect minus the free ones.
  uint32_t CountShown(const char* effect) const {
    const engine::SceneObject& prototype = app.LoadTemplate(effect).Root();
    return pool.GetPoolSize(prototype) - pool.GetFreeInstancesCount(prototype);
  }

  engine::HeadlessApp& app;
  ProjectilesResources resources;
  ServerSoundSystem sounds;
  ObjectsPool pool;
  // Declared last and so destroyed first, before the services that were registered in it.
  std::unique_ptr<engine::Scope> scope;
};

}  // namespace battle
