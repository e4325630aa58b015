/*
 * Lets bots deploy objects such as sentry guns and trip mines. Deploy creates the object from the
 * template, places it, sets it up and starts its movement; subclasses override the placing and the
 * setup. The objects are remembered, so that they disappear together with the ability.
 */
#include "game/weapons/bots/AIAbilityProjectile.h"

#include "engine/core/Fields.h"
#include "game/abilities/deployables/SentryGunProjectile.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/abilities/runtime/AbilityBase.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/perception/HearEngine.h"
#include "game/characters/records/HumanGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/net/schema/tokens/AbilityToken.h"

using engine::SceneObject;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<AIAbilityProjectile> AI_PROJECTILE_REGISTRATION("AIAbilityProjectile");
const engine::Registration<AIAbilitySentryGun> AI_SENTRY_GUN_REGISTRATION("AIAbilitySentryGun");
const engine::Registration<AIAbilityTripMine> AI_TRIP_MINE_REGISTRATION("AIAbilityTripMine");

constexpr float SECONDS_BEFORE_MINE = 0.8f;
constexpr float SECONDS_AFTER_MINE = 1.0f;

} // namespace

void AIAbilityProjectile::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ProjectileTemplate", &AIAbilityProjectile::m_ProjectileTemplate);
}

void AIAbilityProjectile::HandleDestroyed()
{
	// Only the server removes the deployed objects.
	if (NetworkingUtilities::IsServer())
	{
		m_Deployed.Destroy();
	}
}

void AIAbilityProjectile::UseDurationAsLifetime()
{
	// Moves the duration to the deployed object: 30 seconds become a lifetime of 30 and a duration
	// of 0, so Execute announces a use without duration. Call it once after the values are taken;
	// a second call would set the lifetime to 0.
	m_Lifetime = m_Duration;
	m_Duration = 0.0f;
}

engine::Task AIAbilityProjectile::ExecuteInternal()
{
	Deploy();
	co_return;
}

void AIAbilityProjectile::Deploy()
{
	const ::HumanGameData& user = *HumanGameData();
	if (NetworkingUtilities::HasAuthority() && m_ProjectileTemplate)
	{
		// The token gives the new object the team and side of its user.
		SceneObject& object = AbilityBase::InstantiateWithMultiplayer(
		    m_ProjectileTemplate, AbilityToken(user.MultiplayerTeam(), user.MultiplayerSide()));
		// Remembered right after its creation, so that HandleDestroyed can remove it.
		m_Deployed.Add(object);
		SetupProjectilePositionAndRotation(object);
		// The template must have a ProjectileBase component, as the result is dereferenced.
		auto& projectile = *object.GetComponent<ProjectileBase>();
		SetupProjectile(projectile);
		// Comes last, so that the pose, owner and lifetime are set before the object moves.
		projectile.ActivateMovement();
	}
	// Outside the condition above: bots are to hear the ability even where no object was created
	// here.
	if (HearEngine* ear = HearEngine::Instance())
	{
		ear->CreateSoundEvent(user.HumanBrain(), HearEngine::EventType::Ability);
	}
}

void AIAbilityProjectile::SetupProjectile(ProjectileBase& outProjectile)
{
	// Without a positive lifetime, no timer is set here.
	if (m_Lifetime > 0.0f)
	{
		outProjectile.SetAutoExplodeAfter(m_Lifetime);
	}
	outProjectile.SetOwner(HumanGameData()->HumanBrain(), HumanGameData()->MultiplayerSide());
}

void AIAbilityProjectile::SetupProjectilePositionAndRotation(SceneObject& outProjectile)
{
	// Without a chest, the object keeps the pose it was created with.
	if (const SceneObject* chest = HumanGameData()->HumanBrain()->HumanMemory().ChestTransform.Get())
	{
		outProjectile.SetPose(chest->Position(), chest->Rotation());
	}
}

// --- Sentry gun ---

void AIAbilitySentryGun::SetupAbilityValues(const AbilityCustomData& inData)
{
	// The base call must come first, because it fills in the duration that is then moved. The trip
	// mine does the same.
	AIAbilityProjectile::SetupAbilityValues(inData);
	UseDurationAsLifetime();
}

void AIAbilitySentryGun::SetupProjectile(ProjectileBase& outProjectile)
{
	AIAbilityProjectile::SetupProjectile(outProjectile);
	// The cast is not checked, so the template of this ability must hold a SentryGunProjectile.
	static_cast<SentryGunProjectile&>(outProjectile).SetFeatures(m_Damage, ItemLevel());
}

void AIAbilitySentryGun::SetupProjectilePositionAndRotation(SceneObject& outProjectile)
{
	// First puts the object at the chest, since PlaceAhead below starts from its position.
	AIAbilityProjectile::SetupProjectilePositionAndRotation(outProjectile);
	// The hint decides the direction if there is one, otherwise the character's own facing does.
	// The gun is both moved and turned that way.
	const engine::Vector3 ahead = (m_HintTransform ? *m_HintTransform : *HumanGameData()->HumanTransform()).Forward();
	outProjectile.SetPose(SentryGunProjectile::PlaceAhead(outProjectile.Position(), ahead),
	                      engine::Quaternion::LookRotation(ahead));
}

// --- Trip mine ---

void AIAbilityTripMine::SetupAbilityValues(const AbilityCustomData& inData)
{
	AIAbilityProjectile::SetupAbilityValues(inData);
	UseDurationAsLifetime();
}

engine::Task AIAbilityTripMine::ExecuteInternal()
{
	co_await engine::Seconds(SECONDS_BEFORE_MINE);
	// After a round all bots are moved to one place, where a mine would be a trap for them.
	if (IsInterrupted())
	{
		co_return;
	}
	// Only from here on does the bot hold the mine, so the early return above needs no
	// RestoreWeapon.
	TakeItem(WeaponID::Tripmine);
	Deploy();
	// The mine is already deployed; the wait only lets the gesture finish before the weapon
	// returns.
	co_await engine::Seconds(SECONDS_AFTER_MINE);
	RestoreWeapon();
}

void AIAbilityTripMine::SetupProjectile(ProjectileBase& outProjectile)
{
	AIAbilityProjectile::SetupProjectile(outProjectile);
	// Requires a template with a TripMineProjectile, as the cast is not checked. The base call has
	// already set the lifetime and owner.
	static_cast<TripMineProjectile&>(outProjectile).SetFeatures(m_Damage, m_Range, m_Amount);
}

void AIAbilityTripMine::SetupProjectilePositionAndRotation(SceneObject& outProjectile)
{
	// Does not use the base version: the place is found from the character's own position instead
	// of the chest, and the rotation is the default one, whichever way the bot faces.
	outProjectile.SetPose(TripMineProjectile::PlaceBelow(HumanGameData()->HumanTransform()->Position()), {});
}
