#include "game/net/entities/combat/ThirdPersonWeapon.h"

#include "engine/animation/Animator.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "game/backend/title/PassiveBonus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/characters/PlayerAnimationDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/player/camera/AimPointUpdater.h"

#include <map>

using engine::SceneObject;
using engine::Vector3;
using PlayerDefs::PlayerCharacter;
using WeaponDefs::WeaponID;

namespace
{

constexpr float AIM_DISTANCE = 10.0f;
constexpr float DISTANCE_WITHOUT_AIM_POINT = 100.0f;
// Quantisation costs up to a thousandth each time the value is sent: from a player to the server, and on to the other
// clients.
constexpr float MIN_AIM_OFFSET = 0.01f;

// In seconds; 0 for weapons without a third-person reload animation.
float ReloadAnimationLength(WeaponID inWeapon)
{
	static const std::map<WeaponID, float> OWN = {{WeaponID::Drummond60, 6.933f}, {WeaponID::Kestrel77, 5.933f},
	                                              {WeaponID::Morrow55, 4.666f},   {WeaponID::Valverde10, 3.5f},
	                                              {WeaponID::Volkov10G, 3.6f},    {WeaponID::Rage, 2.666f},
	                                              {WeaponID::Bulldozer, 3.6f}};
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

float NetStateUtils::GetDistance(const PlayerGameData& inPlayer)
{
	const AimPointUpdater* aim = inPlayer.AimPointUpdater();
	return aim != nullptr ? aim->Distance() : DISTANCE_WITHOUT_AIM_POINT;
}

Vector3 NetStateUtils::GetTarget(const SceneObject& inBody, const Vector3& inAimOffset, const SceneObject& inWeapon)
{
	return inAimOffset.Length() >= MIN_AIM_OFFSET ? inBody.Position() + inAimOffset
	                                              : inWeapon.Position() + inWeapon.Forward() * AIM_DISTANCE;
}

bool NetStateUtils::IsSeenInHands(WeaponID inWeapon)
{
	return inWeapon != WeaponID::Error &&
	       WeaponDefs::GetWeaponTypeCategory(inWeapon) != WeaponDefs::WeaponTypeCategory::HandAnimation;
}

void NetStateUtils::AnimateWeapon(engine::Animator& outAnimator, WeaponID inWeapon)
{
	outAnimator.SetInteger("Weapon_Type", static_cast<int>(PlayerAnimationDefs::GetAimCategory(inWeapon)));
	outAnimator.SetInteger("Weapon_ID", static_cast<int>(inWeapon));
}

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

float NetStateUtils::GetReloadTime(WeaponID inWeapon, PlayerCharacter inCharacter, int inCharacterLevel)
{
	return ReloadSeconds(inCharacter, inCharacterLevel, inWeapon);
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
