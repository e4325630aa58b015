#include "game/match/triggers/DeadZone.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/physics/Collider.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/Physics.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/audio/AudioMixerController.h"

namespace
{

const engine::Registration<DeadZone> DEAD_ZONE_REGISTRATION("DeadZone");

constexpr int PLAYER_LAYERS = Physics::Bit(Physics::Player) | Physics::Bit(Physics::Friend);
constexpr int ENEMY_LAYERS = Physics::Bit(Physics::EnemyBig) | Physics::Bit(Physics::EnemyMedium);

} // namespace

void DeadZone::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Sound", &DeadZone::m_Sound);
	outType.Field("m_KillPlayer", &DeadZone::m_KillPlayer);
	outType.Field("m_KillEnemy", &DeadZone::m_KillEnemy);
}

void DeadZone::HandleCreated()
{
	m_LayerMask = (m_KillPlayer ? PLAYER_LAYERS : 0) | (m_KillEnemy ? ENEMY_LAYERS : 0);
}

void DeadZone::HandleTriggerEntered(engine::Collider& inOther)
{
	engine::SceneObject& victim = inOther.Holder();
	ObjectStatus* status = victim.GetComponent<ObjectStatus>();
	if ((m_LayerMask >> victim.Layer() & 1) == 0 || status == nullptr)
	{
		return;
	}
	if (m_Sound != nullptr && !NetworkingUtilities::IsServer())
	{
		engine::AudioSource::PlayAtPoint(m_Sound, victim.Position(), 1.0f,
		                                 AudioMixerController::GetGroup(AudioMixerController::AudioGroup::Effects));
	}
	const HitInfo hit(nullptr, &Holder(), Holder().Position(), engine::Vector3::Up(), -engine::Vector3::Up(),
	                  WeaponDefs::WeaponID::Error);
	// Enough damage for health and shield.
	status->DoDamage(status->ActualHP() + status->ActualSP() + 1.0f, DestructionDefs::DamageType::Script, &hit);
	// Spawn protection must not save the character, which would fall forever.
	if (NetworkingUtilities::HasAuthority())
	{
		status->ForceDeath(-1.0f, DestructionDefs::DamageType::Script, &hit);
	}
}
