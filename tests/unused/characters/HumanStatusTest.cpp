#include "game/ai/framework/HumanBrain.h"
#include "game/characters/health/HitInfo.h"
#include "unused/ai/spawning/EnemyRespawner.h"
#include "unused/ai/spawning/RespawnerObjectStatus.h"

#include <gtest/gtest.h>

using DestructionDefs::DamageType;
using engine::SceneObject;

TEST(RespawnerObjectStatus, DiesWithItsWave)
{
	SceneObject& object = SceneObject::Create("Spawner");
	auto& spawner = object.AddComponent<EnemyRespawner>();
	auto& status = object.AddComponent<RespawnerObjectStatus>();
	int deaths = 0;
	status.OnDestruction.Add([&](float, DamageType, const HitInfo*) { ++deaths; });
	spawner.OnProgressChanged(0.25f);
	EXPECT_EQ(status.ActualHP(), 0.75f);
	spawner.OnProgressChanged(1.0f);
	spawner.OnProgressChanged(1.5f);
	EXPECT_EQ(deaths, 1);
	object.SetActive(false);
	object.SetActive(true);
	EXPECT_FALSE(status.IsDeath());
}
