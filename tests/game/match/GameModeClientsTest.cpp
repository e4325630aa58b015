#include "game/match/modes/GameModeClients.h"

#include "engine/core/SceneObject.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/defs/weapons/WeaponID.h"

#include <gtest/gtest.h>

#include <map>

using engine::SceneObject;

TEST(GameModeClientsTest, AssistsCountOnlyDamageSinceTheLastRespawn)
{
	std::string attackers;
	GameModeClients clients([&](SceneObject&, const HitInfo*, engine::Connection*, GameModeClients::Brains& outBrains) {
		for (const engine::Ref<BasicBrain>& brain : outBrains)
		{
			attackers += brain->Memory().RootTransform->Name() + ' ';
		}
		outBrains.clear();
	});
	SceneObject& victim = SceneObject::Create("victim");
	auto& status = victim.AddComponent<PlayerStatus>();
	clients.AddPlayer(victim, nullptr);
	const auto hurt = [&](const std::string& inName, float inDamage) {
		static std::map<std::string, BasicBrain*> brains;
		if (!brains.contains(inName))
		{
			brains[inName] = SceneObject::Create(inName).AddComponent<HumanBrain_Component>().GetBrain();
		}
		const HitInfo hit(brains[inName], &victim, {}, {}, {}, WeaponDefs::WeaponID::M16);
		status.DoDamage(inDamage, DestructionDefs::DamageType::ShotBig, &hit);
	};

	status.m_RemoveHPSPWhenDamaged = false;
	hurt("early", 10.0f);
	status.m_RemoveHPSPWhenDamaged = true;
	hurt("helper", 10.0f);
	hurt("helper", 10.0f);
	hurt("killer", 1000.0f);
	EXPECT_EQ(attackers, "helper killer ");

	hurt("late", 10.0f);
	status.Restart();
	attackers.clear();
	hurt("killer", 1000.0f);
	EXPECT_EQ(attackers, "killer ");
}
