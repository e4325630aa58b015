/*
 * Sends the grenade request to the animator and reports the progress of the throw states. The
 * throw type in the data decides which states are registered, and their callbacks lead to the same
 * event, so listeners can't tell from it which state is playing.
 */
#include "game/characters/moves/PartGrenade.h"

#include "engine/core/Fields.h"
#include "game/defs/characters/EnemyAnimationDefs.h"

namespace StatesID = EnemyDefs::StatesID;

namespace
{

constexpr int THROWS_WITHOUT_WEAPON[] = {StatesID::ID_THROW_GRENADE_NO_WEAPON, StatesID::ID_HOLD_GRENADE_NO_WEAPON};
constexpr int THROWS_WITH_WEAPON[] = {
    StatesID::ID_THROW_GRENADE_PISTOLS,
    StatesID::ID_THROW_GRENADE_PISTOLS_CROUCH,
    StatesID::ID_THROW_GRENADE_PISTOLS_LEAN_LEFT,
    StatesID::ID_THROW_GRENADE_PISTOLS_LEAN_RIGHT,
    StatesID::ID_THROW_GRENADE_RIFLES,
    StatesID::ID_THROW_GRENADE_RIFLES_CROUCH,
    StatesID::ID_THROW_GRENADE_RIFLES_LEAN_LEFT,
    StatesID::ID_THROW_GRENADE_RIFLES_LEAN_RIGHT,
};

} // namespace

void PartGrenade::GrenadeData::Describe(engine::RecordDescription<GrenadeData>& outRecord)
{
	outRecord.Field("m_ThrowType", &GrenadeData::m_ThrowType);
}

void PartGrenade::SetThrowGrenade(int inValue)
{
	SetParameter(EnemyDefs::ParametersID::ID_GRENADE, inValue);
}

void PartGrenade::GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks)
{
	// Generic, because the two arrays differ in length and therefore in type.
	const auto addStates = [&](const auto& inStates) {
		for (const int state : inStates)
		{
			outCallbacks.Add(state, [this](ReactionDefs::AnimatorStateProgress inProgress) {
				OnThrowGrenadeStateChanged(inProgress);
			});
		}
	};
	// Never matches neither condition, so no callback is added. AnyTime matches both and registers
	// 2 + 8 = 10 states.
	const ThrowType type = m_GrenadeData.m_ThrowType;
	if (type == ThrowType::WithoutWeapon || type == ThrowType::AnyTime)
	{
		addStates(THROWS_WITHOUT_WEAPON);
	}
	if (type == ThrowType::OnlyWithWeapon || type == ThrowType::AnyTime)
	{
		addStates(THROWS_WITH_WEAPON);
	}
}
