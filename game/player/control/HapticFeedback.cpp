#include "game/player/control/HapticFeedback.h"

#include "engine/core/ComponentType.h"
#include "engine/input/Input.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/settings/controls/Controlls.h"

using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<HapticFeedback> HAPTIC_FEEDBACK("HapticFeedback");

struct Pattern
{
	float Strength;
	double Seconds;
};

Pattern PatternOf(HapticFeedback::HapticTypes inType)
{
	switch (inType)
	{
	case HapticFeedback::HapticTypes::LightImpact:
		return {0.3f, 0.05};
	case HapticFeedback::HapticTypes::HeavyImpact:
		return {0.7f, 0.12};
	case HapticFeedback::HapticTypes::Failure:
		break;
	}
	return {1.0f, 0.4};
}

} // namespace

void HapticFeedback::HandleStarted()
{
	if (NetworkingUtilities::IsServer())
	{
		return;
	}
	Enabled = Settings::Controlls::m_HapticFeedback.Value();
	m_Enabled = true;
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	m_Status = player != nullptr ? player->PlayerState() : nullptr;
	if (m_Status)
	{
		m_Status->OnDamageReceived.Add(this, &HapticFeedback::OnDamageReceived);
		m_Status->OnDestruction.Add(this, &HapticFeedback::OnDestruction);
		m_Status->OnReset.Add(this, &HapticFeedback::OnReset);
		Settings::Controlls::m_HapticFeedback.OnValueChanged.Add(this, &HapticFeedback::OnSettingsChanged);
	}
}

void HapticFeedback::OnDamageReceived(float, float, float, DamageType, const HitInfo* inHit, bool)
{
	if (!Enabled || !m_Enabled || inHit == nullptr)
	{
		return;
	}
	const bool isExplosion = inHit->m_WeaponID == WeaponID::FragGrenade || inHit->m_WeaponID == WeaponID::Tripmine;
	CommonHaptic(isExplosion ? HapticTypes::Failure : HapticTypes::HeavyImpact);
}

void HapticFeedback::OnDestruction(float, DamageType, const HitInfo*)
{
	m_Enabled = false;
}

void HapticFeedback::Gunshot()
{
	if (Enabled && m_Enabled && IsSupported())
	{
		CommonHaptic(HapticTypes::LightImpact);
	}
}

void HapticFeedback::CommonHaptic(HapticTypes inType)
{
	const Pattern pattern = PatternOf(inType);
	engine::Input::Rumble(pattern.Strength, pattern.Seconds);
}

bool HapticFeedback::IsSupported()
{
	return engine::Input::CanRumble();
}
