// Weapons and projectiles are pooled. A reused one must look, sound, fly and hurt like a new one,
// regardless of its previous user.

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/render/Renderer.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/memory/HumanResources.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/HumanData.h"
#include "game/characters/records/HumanGameData.h"
#include "game/defs/items/CharacterInventory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/weapons/bullets/Bullet.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"
#include "game/weapons/thirdperson/ObjectThrower3PV.h"
#include "game/weapons/thirdperson/ShooterBase3PV.h"
#include "tests/game/match/ServerMatch.h"
#include "tests/game/player/FirstPersonScene.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;
using Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorWithLoader;
using WeaponDefs::WeaponID;

namespace
{

// Observations of a weapon or projectile, each with its amount.
using Impression = std::map<std::string, double>;

// Adds the observations of the current frame.
void LookAt(const SceneObject& inThing, Impression& outImpression)
{
	const double frame = engine::Time::Delta();
	for (const engine::Renderer* part : inThing.GetComponentsInChildren<engine::Renderer>())
	{
		outImpression["seconds in which " + part->Holder().Name() + " is seen"] += part->IsEnabled() ? frame : 0.0;
	}
	for (const engine::AudioSource* source : inThing.GetComponentsInChildren<engine::AudioSource>())
	{
		if (source->IsPlaying() && source->Clip() != nullptr)
		{
			const std::string& sound = source->Clip()->Name();
			outImpression["seconds of " + sound] += frame;
			outImpression["pitch of " + sound] = source->Pitch();
			outImpression["volume of " + sound] = source->Volume();
		}
	}
}

void ExpectAlike(const Impression& inNew, const Impression& inNow, const std::string& inWhat)
{
	Impression all = inNew;
	all.insert(inNow.begin(), inNow.end());
	for (const auto& [what, some] : all)
	{
		const double before = inNew.contains(what) ? inNew.at(what) : 0.0;
		const double now = inNow.contains(what) ? inNow.at(what) : 0.0;
		EXPECT_NEAR(now, before, 0.15 + 0.02 * std::abs(before)) << inWhat << ": " << what;
	}
}

// Watches the projectile in flight until it returns to its pool. Returns an empty map if none is flying.
template <class Run>
Impression WatchFlight(Run inRunFrame)
{
	Impression impression;
	const auto all = engine::FindComponents<Bullet>();
	const auto flying = std::ranges::find_if(all, [](const Bullet* inEach) { return inEach->IsActivated(); });
	if (flying == all.end())
	{
		return impression;
	}
	const engine::Ref<const Bullet> thing = **flying;
	while (thing && thing->IsActivated())
	{
		LookAt(thing->Holder(), impression);
		impression["height"] = thing->Holder().Position().Y;
		inRunFrame();
	}
	return impression;
}

// A server match without AI, so that the bots do only what the test makes them do.
class LentToBotsTest : public ServerMatch
{
protected:
	static constexpr float HEALTH = 1e5f;
	static constexpr Vector3 PLACE{36.0f, 0.1f, 48.0f}; // beside the bank
	static constexpr Vector3 ASIDE = PLACE - Vector3(0.0f, 0.0f, 10.0f);

	void SetUp() override
	{
		ServerMatch::SetUp();
		StartDuel();
		ASSERT_TRUE(RunUntil(State::RoundOne));
		BrainManager_Component::Instance()->StopBrainTicking();
		Run(8.0); // until their spawn protection ends
		for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
		{
			SceneObject& body = *bot->m_AICharacterSceneObject;
			(bot->m_Side == Side::SideBlue ? m_Police : m_Heisters).push_back(&body);
		}
		m_Heisters[0]->GetComponent<HumanStatus>()->OnDamageReceived.Add(
		    [this](float, float, float, DestructionDefs::DamageType, const HitInfo* inHit, bool) {
			    m_LevelOfHit = inHit != nullptr ? inHit->WeaponLevel : 0;
		    });
	}
	static HumanBrain& MindOf(const SceneObject& inBot) { return *inBot.GetComponent<HumanGameData>()->HumanBrain(); }
	SceneObject& PutVictim(const Vector3& inPlace)
	{
		auto& status = *m_Heisters[0]->GetComponent<HumanStatus>();
		status.ResetHP(HEALTH);
		status.ResetSP(0.0f);
		m_Heisters[0]->SetPosition(inPlace);
		Run(0.2);
		return *m_Heisters[0];
	}
	// Returns the damage since PutVictim.
	double HurtOfVictim() const { return HEALTH - m_Heisters[0]->GetComponent<HumanStatus>()->ActualHP(); }

	// Makes the first police bot throw its weapon at the victim.
	void ThrowAtVictim(const Vector3& inPlace, float inDistance)
	{
		const SceneObject& victim = PutVictim(inPlace + Vector3(0.0f, 0.0f, inDistance));
		m_Police[0]->SetPosition(inPlace);
		MindOf(*m_Police[0]).HumanMemory().Targets.RecommendedTarget = MindOf(victim);
		m_Police[0]->GetComponent<ObjectThrower3PV>()->Launch();
	}
	static Impression WatchFlight()
	{
		return ::WatchFlight([] { Run(engine::Time::SERVER_FRAME); });
	}

	std::vector<SceneObject*> m_Police;
	std::vector<SceneObject*> m_Heisters; // the first one is the victim
	int m_LevelOfHit = 0;
};

} // namespace

TEST_F(LentToBotsTest, ReusedThrownWeaponsBehaveLikeNewOnes)
{
	const auto throwFrom = [&](const Vector3& inPlace) {
		Run(5.0); // cooldown of the throw
		ThrowAtVictim(inPlace, 6.0f);
		m_Police[0]->SetPosition(ASIDE);
		Impression impression = WatchFlight();
		impression["damage"] = HurtOfVictim();
		return impression;
	};
	for (const WeaponID kind : WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Explosive))
	{
		const std::string name(engine::EnumName(kind));
		m_Police[0]->GetComponent<ObjectThrower3PV>()->SetThrowable(kind, 1);
		const Impression asNew = throwFrom(PLACE);
		EXPECT_FALSE(asNew.empty()) << name;
		throwFrom(PLACE + Vector3(1000.0f, 0.0f, 0.0f)); // where there is no ground
		ExpectAlike(asNew, throwFrom(PLACE), name);
	}
}

TEST_F(LentToBotsTest, ThrownKnivesStickInTheGroundFromAnyDistance)
{
	m_Police[0]->GetComponent<ObjectThrower3PV>()->SetThrowable(WeaponID::ThrowingKnife, 1);
	for (float distance = 3.0f; distance < 9.0f; distance += 0.3f)
	{
		ThrowAtVictim(PLACE, distance);
		m_Heisters[0]->SetPosition(ASIDE); // before it arrives
		EXPECT_NEAR(WatchFlight()["height"], 0.0, 0.1) << distance;
		Run(2.0); // cooldown of the throw
	}
}

TEST_F(LentToBotsTest, ReusedGunsBehaveLikeNewOnes)
{
	const auto fire = [&](SceneObject& inBearer) {
		Impression impression;
		const SceneObject& victim = PutVictim(PLACE + Vector3(0.0f, 0.0f, 6.0f));
		inBearer.SetPosition(PLACE);
		auto& hands = *inBearer.GetComponent<Weapon3PVManipulatorWithLoader>();
		auto* gun = inBearer.GetComponentInChildren<ShooterBase3PV>();
		EXPECT_NE(gun, nullptr);
		if (gun == nullptr)
		{
			return impression;
		}
		impression["can fire"] = gun->CanShoot() ? 1.0 : 0.0;
		impression["is being reloaded"] = gun->IsReloading() ? 1.0 : 0.0;
		const HumanMemory& memory = MindOf(victim).HumanMemory();
		for (const auto& [part, name] : {std::pair(memory.ChestTransform.Get(), "damage to the chest"),
		                                 {memory.HeadTransform.Get(), "damage to the head"}})
		{
			const double before = HurtOfVictim();
			gun->CreateBullet(part->Position() - Vector3(0.0f, 0.0f, 1.5f), Quaternion());
			impression[name] = HurtOfVictim() - before;
		}
		impression["level"] = m_LevelOfHit;
		hands.BeginFire(PLACE + Vector3(50.0f, 10.0f, 0.0f));
		for (int i = 0; i < 30; ++i)
		{
			Run(engine::Time::SERVER_FRAME);
			LookAt(gun->Holder(), impression);
			for (const std::vector<SceneObject*>* side : {&m_Police, &m_Heisters})
			{
				for (const SceneObject* each : *side)
				{
					impression[each == &inBearer ? "seconds in which he shoots" : "seconds in which others do"] +=
					    each->GetComponent<HumanGameData>()->IsShooting() ? engine::Time::SERVER_FRAME : 0.0;
				}
			}
		}
		hands.StopFire();
		Run(1.0);
		inBearer.SetPosition(ASIDE);
		return impression;
	};
	const auto takeAgain = [](const std::vector<SceneObject*>& inBearers) {
		// Players may replace bots at any time, also while those reload.
		const BehaviorNode errand;
		for (SceneObject* bearer : inBearers)
		{
			MindOf(*bearer).HumanMemory().HumanResources->Reload.TryToSetResourceTo(true, &errand);
		}
		Run(1.0);
		for (SceneObject* bearer : inBearers)
		{
			EXPECT_TRUE(bearer->GetComponent<Weapon3PVManipulatorWithLoader>()->IsReloading());
			bearer->SetActive(false);
			MindOf(*bearer).HumanMemory().HumanResources->Reload.TryToSetResourceTo(false, &errand);
		}
		for (SceneObject* bearer : inBearers)
		{
			bearer->SetActive(true);
			Run(0.5);
		}
	};
	SceneObject& novice = *m_Police[0];
	SceneObject& veteran = *m_Police[1];
	HumanData::ItemLevels levels;
	levels.fill(5);
	veteran.GetComponent<HumanData>()->SetInventoryItemLevels(levels);
	for (const WeaponID kind : {WeaponID::M16, WeaponID::SPAS12, WeaponID::Glock})
	{
		const std::string name(engine::EnumName(kind));
		novice.GetComponent<Weapon3PVManipulatorWithLoader>()->UseWeapon(kind);
		veteran.GetComponent<Weapon3PVManipulatorWithLoader>()->UseWeapon(kind);
		takeAgain({&novice, &veteran});
		const auto* gun = novice.GetComponentInChildren<ShooterBase3PV>();
		const Impression novices = fire(novice);
		const Impression veterans = fire(veteran);
		takeAgain({&novice, &veteran});
		EXPECT_NE(novice.GetComponentInChildren<ShooterBase3PV>(), gun) << "the bots have swapped their guns";
		ExpectAlike(novices, fire(novice), name + " of a novice");
		ExpectAlike(veterans, fire(veteran), name + " of a veteran");
	}
}

TEST(LentToPlayersTest, ReusedThrownWeaponsBehaveLikeNewOnes)
{
	for (const WeaponID kind : WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Explosive))
	{
		const std::string name(engine::EnumName(kind));
		FirstPersonScene scene;
		scene.Others = {kind};
		scene.Spawn(WeaponID::M16);
		const auto throwOne = [&] {
			scene.Player->GetComponent<PlayerData>()->CharacterInventory()->GetWeapon(kind, false)->RefillAmmo();
			scene.Input.Press(engine::KeyCode::G, 0.1);
			Impression impression;
			for (int i = 0; i < 90 && impression.empty(); ++i)
			{
				RunFrame();
				impression = WatchFlight(&RunFrame);
			}
			RunSeconds(3.0);
			return impression;
		};
		const Impression asNew = throwOne();
		EXPECT_FALSE(asNew.empty()) << name;
		for (int i = 0; i < 5; ++i)
		{
			ExpectAlike(asNew, throwOne(), name);
		}
	}
}
