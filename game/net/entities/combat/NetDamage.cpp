#include "game/net/entities/combat/NetDamage.h"

#include "engine/animation/Animator.h"
#include "engine/core/Random.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/characters/animation/HitAnimator.h"
#include "game/characters/appearance/MaskShotHandler.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/impacts/SoundParticleManager.h"
#include "game/hud/markers/IndicatorManagerHUD.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/CombatEvents.h"
#include "game/weapons/bullets/BulletHitManager.h"

#include <algorithm>

using engine::SceneObject;
using engine::Vector3;
using PlayerDefs::PlayerCharacter;
using SoundParticleTable::Material;
using WeaponDefs::WeaponID;

namespace
{

// Quantisation costs up to a thousandth each time the value is sent: from a player to the server, and on to the other
// clients.
constexpr float FULL_HEALTH_FROM = 0.9985f;

bool IsThrownOrDeployed(WeaponID inWeapon)
{
	return inWeapon == WeaponID::FragGrenade || inWeapon == WeaponID::Tripmine || inWeapon == WeaponID::SentryGun;
}

} // namespace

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

void NetStateUtils::CreateDamageIndicator(SceneObject& inTarget, const Player_DamageEvent& inEvent,
                                          const Vector3& inHitPoint, float inOffset)
{
	// The target may be dead already: after a lost packet, the event of the killing shot arrives after the state.
	const engine::NetEntity* attacker = inEvent.Source().Get();
	if (attacker == nullptr || !attacker->IsController())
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

void NetStateUtils::RecordDamageEvent(HumanStatus& outStatus, const Player_DamageEvent& inEvent)
{
	// Only thrown and deployed explosives show no hit marker, so the flag tells explosions apart. A sentry gun's
	// bullets count as explosions, too, but are too weak to tear a body apart.
	outStatus.RecordDamageEvent(inEvent.Damage(), inEvent.ShowCrosshair() ? DestructionDefs::DamageType::Script
	                                                                      : DestructionDefs::DamageType::Explosion);
	for (HitAnimator* animator : outStatus.Holder().GetComponentsInChildren<HitAnimator>(true))
	{
		animator->RecordHit(inEvent.SourceDirection());
	}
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
		// Silent for players who have come back just as the round ended.
		const GameModeBase* mode = GameManager::CurrentGameMode();
		if (chatter != nullptr && (mode == nullptr || mode->IsRound()))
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
	// Only the server decides who dies, so a living character keeps at least 1 HP.
	const float health = std::max(share * outStatus.MaximumHP(), 1.0f);
	outStatus.ApplyServerHealth(inState.IsDeath() ? 0.0f : health);
}

engine::Task NetStateUtils::HandleFlash(float inDuration, engine::Ref<engine::Animator> inAnimator, int& ioFlashes)
{
	++ioFlashes;
	co_await engine::Seconds(engine::Random::Range(0.0f, 0.5f));
	if (inAnimator)
	{
		inAnimator->SetBool("Flash", true);
	}
	co_await engine::Seconds(inDuration);
	--ioFlashes;
	while (ioFlashes > 0)
	{
		co_await engine::NextFrame();
	}
	if (inAnimator)
	{
		inAnimator->SetBool("Flash", false);
	}
}
