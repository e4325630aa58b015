#include "game/net/entities/combat/NetStateUtils.h"

#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/net/Hitbox.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/backend/title/PfGameData.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/looks/MaskShotHandler.h"
#include "game/characters/looks/OutlineMesh.h"
#include "game/characters/looks/PlayerChatterManager.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/items/ArmorItemDescription.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/fx/impacts/SoundParticleManager.h"
#include "game/hud/markers/IndicatorManagerHUD.h"
#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/weapons/bullets/BulletHitManager.h"

#include <ctime>
#include <map>

using engine::SceneObject;
using engine::Vector3;
using PlayerDefs::PlayerCharacter;
using SoundParticleTable::Material;
using WeaponDefs::WeaponID;

namespace
{

constexpr int LAYER_TEAM1 = 9;
constexpr int LAYER_OTHERS = 10;
// What a body bumps into: the level, and things of some size.
constexpr int OBSTACLES = 1 << 0 | 1 << 23 | 1 << 24 | 1 << 27;
constexpr float BODY_HEIGHT = 1.6f;
constexpr float GROUND_CLEARANCE = 0.2f;

constexpr float AIM_DISTANCE = 10.0f;
constexpr float DISTANCE_WITHOUT_AIM_POINT = 100.0f;
// Packing costs a value up to a thousandth each time it travels: from a player to the server, and on to the others.
constexpr float SHORTEST_AIM_OFFSET = 0.01f;
constexpr float FULL_HEALTH_FROM = 0.9985f;

// The rank of a character in something it is better at, as a share.
float PassiveBonus(PlayerCharacter inCharacter, int inLevel, PassiveAbilityType inType)
{
	const auto value = static_cast<float>(AbilityDefs::GetPassiveAbilityValue(inCharacter, inType));
	const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(inCharacter)));
	return LevelStats::GetAbilPref(inLevel, value, rarity) * 0.01f;
}

int LevelOf(const PlayerToken& inToken, ClassBuild::LevelIndices inItem)
{
	return inToken.ItemLevels[static_cast<std::size_t>(inItem)];
}

bool IsThrownOrDeployed(WeaponID inWeapon)
{
	return inWeapon == WeaponID::FragGrenade || inWeapon == WeaponID::Tripmine || inWeapon == WeaponID::SentryGun;
}

// Seconds; 0 for a weapon that nobody is seen reloading.
float ReloadAnimationLength(WeaponID inWeapon)
{
	static const std::map<WeaponID, float> OWN = {{WeaponID::Drummond60, 6.933f}, {WeaponID::Kestrel77, 5.933f},
	                                              {WeaponID::Morrow55, 4.666f},   {WeaponID::Valverde10, 3.5f},
	                                              {WeaponID::Volkov10G, 3.6f},    {WeaponID::Rage, 2.666f}};
	static const std::map<WeaponDefs::WeaponTypeCategory, float> OF_CATEGORY = {
	    {WeaponDefs::WeaponTypeCategory::Rifle, 3.6f},
	    {WeaponDefs::WeaponTypeCategory::Shotgun, 2.666f},
	    {WeaponDefs::WeaponTypeCategory::Pistol, 1.833f}};
	if (const auto own = OWN.find(inWeapon); own != OWN.end())
	{
		return own->second;
	}
	const auto usual = OF_CATEGORY.find(WeaponDefs::GetWeaponTypeCategory(inWeapon));
	return usual != OF_CATEGORY.end() ? usual->second : 0.0f;
}

} // namespace

// --- Making a body what its token says ---

TeamAIDefs::Side NetStateUtils::GetAISide(MultiplayerDefs::Team inTeam)
{
	switch (inTeam)
	{
	case MultiplayerDefs::Team::Team1:
		return TeamAIDefs::Side::Team1AI;
	case MultiplayerDefs::Team::Team2:
		return TeamAIDefs::Side::Team2AI;
	default:
		return TeamAIDefs::Side::Neutral;
	}
}

void NetStateUtils::SetLayer(SceneObject& outObject, const PlayerToken& inToken)
{
	outObject.SetLayer(inToken.Team == MultiplayerDefs::Team::Team1 ? LAYER_TEAM1 : LAYER_OTHERS);
}

float NetStateUtils::SetSPByArmor(const PlayerToken& inToken, ObjectStatus* outStatus)
{
	const auto armor = ItemFactory::Armors::GetArmorDescription(inToken.Armor);
	if (outStatus != nullptr)
	{
		outStatus->ResetSP(LevelStats::GetArmour(LevelOf(inToken, ClassBuild::LevelIndices::Armor),
		                                         static_cast<int>(armor->m_ArmorMax),
		                                         PfGameData::GetRarity(std::string(engine::EnumName(inToken.Armor)))));
	}
	// An armour that nobody described must not nail its wearer down.
	return armor->m_Speed > 0.0f ? armor->m_Speed : 1.0f;
}

float NetStateUtils::RunSpeedModifier(const PlayerToken& inToken, float inSpeedFactor)
{
	const int level = LevelOf(inToken, ClassBuild::LevelIndices::Character);
	return (1.0f + PassiveBonus(inToken.PlayerCharacter, level, PassiveAbilityType::RunSpeed)) * inSpeedFactor;
}

engine::HitboxBody* NetStateUtils::UpdateNetHitBoxes(const SceneObject& inBody)
{
	auto* hitboxes = inBody.GetComponent<engine::HitboxBody>();
	if (hitboxes != nullptr)
	{
		// A bot still sleeps when it is set up.
		hitboxes->SetHitboxes(inBody.GetComponentsInChildren<engine::Hitbox>(true));
	}
	// Bots' templates say themselves who hurts whom.
	auto* player = inBody.GetComponent<PlayerGameData>() != nullptr ? inBody.GetComponent<HumanStatus>() : nullptr;
	if (player != nullptr)
	{
		for (BodyPartStatus* part : inBody.GetComponentsInChildren<BodyPartStatus>())
		{
			if (part != player)
			{
				part->AddTransferTarget(*player);
			}
		}
	}
	return hitboxes;
}

void NetStateUtils::FitHitboxes(engine::HitboxBody& outHitboxes, int inWeaponID)
{
	constexpr float HEAVY_SIZE = 1.12f; // of their models
	const auto weapon = static_cast<WeaponID>(inWeaponID);
	const bool isHeavy = weapon == WeaponID::Bulldozer || weapon == WeaponID::Gravebreaker;
	outHitboxes.SetScale(isHeavy ? HEAVY_SIZE : 1.0f);
}

// --- Damage ---

void NetStateUtils::SendDamageEvent(const SceneObject& inTarget, engine::NetEntity* inTargetEntity, float inDamage,
                                    DestructionDefs::DamageType inType, const HitInfo* inHit)
{
	if (inDamage <= 0.0f || inType == DestructionDefs::DamageType::Script || inHit == nullptr)
	{
		return;
	}
	const auto event = Player_DamageEvent::Create(engine::EventTargets::AllClients);
	event->SetOffset(inHit->m_Position - inTarget.Position());
	event->SetSource(NetworkingEventSupport::GetNetEntityFromBrain(inHit->m_SourceBrain.Get()));
	event->SetTarget(inTargetEntity);
	event->SetShowCrosshair(!IsThrownOrDeployed(inHit->m_WeaponID));
	event->SetIsMultiShot(WeaponDefs::GetWeaponClass(inHit->m_WeaponID) == WeaponDefs::WeaponClass::Shotgun);
	event->SetIsHead(inHit->m_BoneType == engine::BodyBone::Head);
	event->SetDamage(inDamage);
	if (inHit->m_Source)
	{
		const Vector3 way = inTarget.Position() - inHit->m_Source->Position();
		event->SetSourceDirection(Vector3{way.X, 0.0f, way.Z}.Normalized());
	}
	engine::Network::Send(event);
}

void NetStateUtils::CreateDamageIndicator(SceneObject& inTarget, const ObjectStatus& inStatus,
                                          const Player_DamageEvent& inEvent, const Vector3& inHitPoint, float inOffset)
{
	const engine::NetEntity* attacker = inEvent.Source().Get();
	if (attacker == nullptr || !attacker->IsController() || inStatus.IsDeath())
	{
		return;
	}
	if (inEvent.Damage() >= 1.0f && IndicatorManagerHUD::Instance() != nullptr)
	{
		IndicatorManagerHUD::Instance()->CreateDamageIndicator(inTarget, inHitPoint, inEvent.Damage(), inEvent.Offset(),
		                                                       inOffset);
	}
	if (inEvent.ShowCrosshair() && BulletHitManager::Instance() != nullptr)
	{
		BulletHitManager::Instance()->FireBulletHit(inEvent.IsHead());
	}
}

void NetStateUtils::CreateEffects(const ObjectStatus& inStatus, const Player_DamageEvent& inEvent,
                                  const Vector3& inHitPoint, const engine::Quaternion& inHitRotation,
                                  bool inIsController)
{
	const Material ofOthers = inEvent.IsMultiShot() ? Material::BloodSpray : Material::BloodSlash;
	SoundParticleManager::CreateSoundAndParticle(inIsController ? GetMaterial(inStatus, inEvent.IsHead()) : ofOthers,
	                                             DestructionDefs::DamageType::ShotBig, inHitPoint, inHitRotation);
}

void NetStateUtils::NoteBlow(HumanStatus& outStatus, const Player_DamageEvent& inEvent)
{
	// What is thrown or laid explodes, and no crosshair answers to it. All else kills alike. A sentry gun's bullets
	// count as well, but are too weak to tear anybody apart.
	outStatus.NoteBlow(inEvent.Damage(), inEvent.ShowCrosshair() ? DestructionDefs::DamageType::Script
	                                                             : DestructionDefs::DamageType::Explosion);
}

Material NetStateUtils::GetMaterial(const ObjectStatus& inStatus, bool inIsHead)
{
	if (inStatus.ActualSP() > 0.0f)
	{
		return Material::Mechanical;
	}
	return inIsHead ? Material::BloodExplosion : Material::Flesh;
}

void NetStateUtils::HandleSPHPChange(const IB_HumanState& inState, HumanStatus& outStatus, MaskShotHandler* inMask,
                                     PlayerCharacter inCharacter, SceneObject& inBody, bool inIsLocalPlayer)
{
	PlayerChatterManager* chatter = inIsLocalPlayer ? PlayerChatterManager::Instance() : nullptr;
	if (outStatus.IsDeath() && !inState.IsDeath())
	{
		outStatus.Restart();
		if (inMask != nullptr)
		{
			inMask->Restart();
		}
		if (chatter != nullptr)
		{
			chatter->PlayOnSelf(ChatterType::Respawn, false, PlayerCharacter::Unknown);
		}
	}
	else if (!outStatus.IsDeath() && inState.IsDeath())
	{
		if (inMask != nullptr)
		{
			inMask->HandleDeath();
		}
		if (chatter != nullptr)
		{
			chatter->Play(ChatterType::Death, inCharacter, inBody, false);
		}
	}
	outStatus.SetMaximumSP(static_cast<float>(inState.SPMax()));
	outStatus.SetActualSP(static_cast<float>(inState.SPActual()));
	const float share = inState.HPNormalized() < FULL_HEALTH_FROM ? inState.HPNormalized() : 1.0f;
	// Only the server says who dies, so a living one keeps at least a little.
	const float health = std::max(share * outStatus.MaximumHP(), 1.0f);
	outStatus.FollowHealth(inState.IsDeath() ? 0.0f : health);
}

// --- Aiming and moving ---

float NetStateUtils::GetDistance(const PlayerGameData& inPlayer)
{
	const AimPointUpdater* aim = inPlayer.AimPointUpdater();
	return aim != nullptr ? aim->Distance() : DISTANCE_WITHOUT_AIM_POINT;
}

bool NetStateUtils::DoCapsuleCast(const Vector3& inStart, const Vector3& inDirection, float inDistance, float inRadius)
{
	const Vector3 low = inStart + Vector3::Up() * (inRadius + GROUND_CLEARANCE);
	const Vector3 high = inStart + Vector3::Up() * (BODY_HEIGHT - inRadius);
	return engine::PhysicsWorld::CapsuleCast(low, high, inRadius, inDirection, inDistance, OBSTACLES).has_value();
}

Vector3 NetStateUtils::GetTarget(const SceneObject& inBody, const Vector3& inAimOffset, const SceneObject& inWeapon)
{
	return inAimOffset.Length() >= SHORTEST_AIM_OFFSET ? inBody.Position() + inAimOffset
	                                                   : inWeapon.Position() + inWeapon.Forward() * AIM_DISTANCE;
}

// --- Shows of a third-person model ---

engine::Task NetStateUtils::SwitchAnimatorIntegerProperty(engine::Ref<engine::Animator> inAnimator, int inParameter,
                                                          int inValueNow, float inDelay, int inValueAfter)
{
	if (inAnimator)
	{
		inAnimator->SetInteger(inParameter, inValueNow);
	}
	co_await engine::Seconds(inDelay);
	if (inAnimator)
	{
		inAnimator->SetInteger(inParameter, inValueAfter);
	}
}

engine::Task NetStateUtils::DisableWeaponAfter(engine::Ref<SceneObject> inModel, float inDelay)
{
	co_await engine::Seconds(inDelay);
	if (inModel)
	{
		inModel->SetActive(false);
	}
}

engine::Task NetStateUtils::HandleFlash(float inDuration, engine::Ref<engine::Animator> inAnimator)
{
	co_await engine::Seconds(engine::Random::Range(0.0f, 0.5f));
	if (inAnimator)
	{
		inAnimator->SetBool("Flash", true);
	}
	co_await engine::Seconds(inDuration);
	if (inAnimator)
	{
		inAnimator->SetBool("Flash", false);
	}
}

void NetStateUtils::SetUpOutlineMeshes(const SceneObject& inObject, std::vector<engine::Ref<OutlineMesh>>& outMeshes)
{
	std::erase_if(outMeshes, [](const engine::Ref<OutlineMesh>& inMesh) { return !inMesh; });
	for (OutlineMesh* mesh : inObject.GetComponentsInChildren<OutlineMesh>(true))
	{
		if (std::find(outMeshes.begin(), outMeshes.end(), mesh) == outMeshes.end())
		{
			outMeshes.emplace_back(mesh);
		}
	}
}

void NetStateUtils::DisableOutline(std::vector<engine::Ref<OutlineMesh>>& outRemembered,
                                   const std::vector<engine::Ref<OutlineMesh>>& inAll)
{
	for (const engine::Ref<OutlineMesh>& mesh : inAll)
	{
		if (mesh && mesh->HandleOutline())
		{
			outRemembered.push_back(mesh);
			mesh->SetHandleOutline(false);
		}
	}
}

void NetStateUtils::ActivateOutline(std::vector<engine::Ref<OutlineMesh>>& outRemembered)
{
	for (const engine::Ref<OutlineMesh>& mesh : outRemembered)
	{
		if (mesh)
		{
			mesh->SetHandleOutline(true);
		}
	}
	outRemembered.clear();
}

engine::Task NetStateUtils::HideOutlines(engine::Ref<SceneObject> inBody,
                                         std::vector<engine::Ref<OutlineMesh>>& outRemembered, float inSeconds,
                                         int& ioRun)
{
	const int run = ++ioRun;
	const double end = engine::Time::Now() + inSeconds;
	std::vector<engine::Ref<OutlineMesh>> all;
	while (run == ioRun && inBody && engine::Time::Now() < end)
	{
		SetUpOutlineMeshes(*inBody, all);
		DisableOutline(outRemembered, all);
		co_await engine::NextFrame();
	}
	if (run == ioRun)
	{
		ActivateOutline(outRemembered);
	}
}

// --- Reloading ---

float NetStateUtils::GetReloadTime(WeaponID inWeapon, PlayerCharacter inCharacter, int inCharacterLevel)
{
	const auto& descriptions = ItemFactory::Weapons::GetWeaponItemDescriptions();
	const auto found = descriptions.find(inWeapon);
	const float seconds = found != descriptions.end() ? found->second->m_ReloadTime : 0.0f;
	return seconds > 0.0f
	           ? seconds * (1.0f - PassiveBonus(inCharacter, inCharacterLevel, PassiveAbilityType::ReloadSpeed))
	           : seconds;
}

float NetStateUtils::GetReloadSpeedMultiplier(WeaponID inWeapon, PlayerCharacter inCharacter, int inCharacterLevel)
{
	const float seconds = GetReloadTime(inWeapon, inCharacter, inCharacterLevel);
	if (seconds <= 0.0f)
	{
		return 1.0f;
	}
	const float length = ReloadAnimationLength(inWeapon);
	if (length == 0.0f)
	{
		engine::Log::Error("Unsupported weapon! " + std::to_string(static_cast<int>(inWeapon)));
		return 1.0f;
	}
	return length / seconds;
}

std::string NetStateUtils::GetTimestampAsString()
{
	const auto now = static_cast<std::time_t>(engine::Time::WallClockMilliseconds() / 1000);
	std::tm local{};
	localtime_r(&now, &local);
	char text[16];
	std::strftime(text, sizeof(text), "%H:%M:%S", &local);
	return text;
}
