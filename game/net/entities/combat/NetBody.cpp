#include "game/net/entities/combat/NetBody.h"

#include "engine/net/Hitbox.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/backend/title/PassiveBonus.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/Physics.h"
#include "game/defs/items/ArmorItemDescription.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/match/TeamAIDefs.h"
#include "game/net/schema/tokens/PlayerToken.h"
#include "game/player/camera/AimPointUpdater.h"

#include <algorithm>

using engine::SceneObject;
using engine::Vector3;
using WeaponDefs::WeaponID;

namespace
{

constexpr float BODY_HEIGHT = 1.6f;
constexpr float GROUND_CLEARANCE = 0.2f;
constexpr float AT_EYES2 = 0.1f * 0.1f;

int LevelOf(const PlayerToken& inToken, ClassBuild::LevelIndices inItem)
{
	return inToken.ItemLevels[static_cast<std::size_t>(inItem)];
}

} // namespace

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
	outObject.SetLayer(inToken.Team == MultiplayerDefs::Team::Team1 ? Physics::Friend : Physics::EnemyBig);
}

float NetStateUtils::SetSPByArmor(const PlayerToken& inToken, ObjectStatus* outStatus)
{
	const auto armor = ItemFactory::Armors::GetArmorDescription(inToken.Armor);
	if (outStatus != nullptr)
	{
		outStatus->ResetSP(WornArmour(inToken.PlayerCharacter, LevelOf(inToken, ClassBuild::LevelIndices::Character),
		                              inToken.Armor, LevelOf(inToken, ClassBuild::LevelIndices::Armor)));
	}
	// Armour without a description has speed 0, which would immobilise its wearer.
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
		// Includes inactive ones: a bot is still inactive when it is set up.
		hitboxes->SetHitboxes(inBody.GetComponentsInChildren<engine::Hitbox>(true));
	}
	// Only for players: the templates of bots define their damage transfer themselves.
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
	constexpr float HEAVY_SIZE = 1.12f; // scale of their models
	const bool isHeavy = WeaponDefs::IsHeavyUnitsWeapon(static_cast<WeaponID>(inWeaponID));
	outHitboxes.SetScale(isHeavy ? HEAVY_SIZE : 1.0f);
}

bool NetStateUtils::DoCapsuleCast(const Vector3& inStart, const Vector3& inDirection, float inDistance, float inRadius)
{
	const Vector3 low = inStart + Vector3::Up() * (inRadius + GROUND_CLEARANCE);
	const Vector3 high = inStart + Vector3::Up() * (BODY_HEIGHT - inRadius);
	return engine::PhysicsWorld::CapsuleCast(low, high, inRadius, inDirection, inDistance, Physics::Obstacles)
	    .has_value();
}

bool NetStateUtils::HasRoom(const Vector3& inPlace, float inHeight, float inRadius)
{
	const float highest = inHeight - inRadius;
	bool isFree = true;
	for (float height = inRadius + GROUND_CLEARANCE; isFree && height < highest + inRadius; height += inRadius)
	{
		const Vector3 middle = inPlace + Vector3::Up() * std::min(height, highest);
		isFree = engine::PhysicsWorld::OverlapSphere(middle, inRadius, Physics::Obstacles).empty();
	}
	return isFree;
}

bool NetStateUtils::IsShotOriginVisible(const PlayerGameData& inPlayer, const Vector3& inPosition)
{
	// The ray reaches a little beyond the origin of the shot: a shot from exactly on a wall's surface would pass
	// through it.
	constexpr float BEYOND = 0.001f;
	const AimPointUpdater* view = inPlayer.AimPointUpdater();
	const Vector3 way = view != nullptr ? inPosition - view->Holder().Position() : Vector3::Zero();
	return way.SquaredLength() < AT_EYES2 ||
	       !engine::PhysicsWorld::Raycast({inPosition - way, way}, way.Length() + BEYOND,
	                                      Physics::StaticObjects | Physics::Bit(Physics::DynamicBig));
}
