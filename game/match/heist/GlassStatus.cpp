#include "game/match/heist/GlassStatus.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/render/ParticleSystem.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/match/heist/SetAllActive.h"

namespace
{

const engine::Registration<GlassStatus> GLASS_STATUS_REGISTRATION("GlassStatus");

} // namespace

void GlassStatus::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_GlassList", &GlassStatus::m_GlassList);
	outType.Field("m_GlassCrackedList", &GlassStatus::m_GlassCrackedList);
	outType.Field("m_GlassFrameList", &GlassStatus::m_GlassFrameList);
	outType.Field("m_GlassBrokenList", &GlassStatus::m_GlassBrokenList);
	outType.Field("m_GlassFrameBrokenList", &GlassStatus::m_GlassFrameBrokenList);
	outType.Field("m_ParticlesObject", &GlassStatus::m_ParticlesObject);
}

void GlassStatus::HandleCreated()
{
	m_ObjectStatus = GetComponent<ObjectStatus>();
	m_AudioSource = GetComponentInChildren<engine::AudioSource>(true);
	if (m_ParticlesObject && m_AudioSource)
	{
		engine::SceneObject* particles = m_ParticlesObject.Instantiate(&m_AudioSource->Holder());
		particles->SetLocalPosition({});
		particles->SetLocalRotation({});
		m_Particles = particles->GetComponentInChildren<engine::ParticleSystem>(true);
	}
}

void GlassStatus::HandleEnabled()
{
	if (m_ObjectStatus)
	{
		Listen(m_ObjectStatus->OnDamageReceived, &GlassStatus::HandleDamage);
	}
}

void GlassStatus::HandleDamage(float inDamage, float, float inHealth, DestructionDefs::DamageType, const HitInfo*, bool)
{
	// On clients, panes take no damage, and the event reports 0.
	if (inDamage > 0.0f)
	{
		SetStatus(inHealth <= 0.0f ? GlassState::Broken : GlassState::Cracked, true);
	}
}

void GlassStatus::SetStatus(GlassState inState, bool inWithEffects)
{
	if (m_GlassState == inState)
	{
		return;
	}
	m_GlassState = inState;
	if (inState == GlassState::Original)
	{
		Restart();
	}
	else if (inState == GlassState::Cracked)
	{
		SetCracked();
	}
	else if (inState == GlassState::Broken)
	{
		SetBroken();
		if (inWithEffects && m_AudioSource)
		{
			m_AudioSource->Play();
		}
		if (inWithEffects && m_Particles)
		{
			m_Particles->Play();
		}
	}
	OnStateChanged(inState);
}

void GlassStatus::Restart()
{
	Show(GlassState::Original);
	if (m_ObjectStatus)
	{
		m_ObjectStatus->Restart();
	}
}

void GlassStatus::SetCracked()
{
	Show(GlassState::Cracked);
}

void GlassStatus::SetBroken()
{
	Show(GlassState::Broken);
}

void GlassStatus::Show(GlassState inState)
{
	const bool isBroken = inState == GlassState::Broken;
	SetAllActive(m_GlassList, inState == GlassState::Original);
	SetAllActive(m_GlassCrackedList, inState == GlassState::Cracked);
	SetAllActive(m_GlassFrameList, !isBroken);
	SetAllActive(m_GlassBrokenList, isBroken);
	SetAllActive(m_GlassFrameBrokenList, isBroken);
}
