/*
 * Lines up a row of dressed characters and plays a list of acts with them in an endless loop.
 * HandleStarted calls Dress for each person, then starts ShowActs, which shows an act, waits for
 * its duration and revives the row if the act was deadly. Dress fills m_Players and
 * m_ShownWeapons, which Show and Revive go through later. What an act looks like is data: values
 * for animator parameters, matched by name.
 */
#include "game/sample/PeopleParade.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/characters/ragdoll/RagdollController.h"

using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;

namespace
{

const engine::Registration<PeopleParade> PEOPLE_PARADE_REGISTRATION("PeopleParade");

void SetAnimatorValue(engine::Animator& outAnimator, const engine::AnimatorParameter& inParameter, float inValue)
{
	switch (inParameter.Type)
	{
	case engine::AnimatorParameter::Kind::Float:
		outAnimator.SetFloat(inParameter.Hash, inValue);
		break;
	// The cast drops the fraction, so 2.7 becomes 2.
	case engine::AnimatorParameter::Kind::Integer:
		outAnimator.SetInteger(inParameter.Hash, static_cast<int>(inValue));
		break;
	// The remaining kinds are set as a bool, where any value other than zero means true.
	default:
		outAnimator.SetBool(inParameter.Hash, inValue != 0.0f);
	}
}

} // namespace

void PeopleParade::HandleStarted()
{
	for (std::size_t i = 0; i < m_People.size(); ++i)
	{
		Dress(m_People[i], i);
	}
	StartTask(ShowActs());
}

void PeopleParade::Dress(const Person& inPerson, std::size_t inPlace)
{
	engine::SceneObject& player = *m_Player.Instantiate(&Holder());
	// Centres the row on this object: four people get the places -1.5, -0.5, 0.5 and 1.5, which
	// are then multiplied by the gap.
	const float place = static_cast<float>(inPlace) - 0.5f * static_cast<float>(m_People.size() - 1);
	player.SetLocalPosition({place * m_Gap, 0.0f, 0.0f});
	m_Players.emplace_back(player);
	const int weaponType = inPerson.m_WeaponType;
	const bool hasMask = inPerson.m_Mask != MaskDefs::MaskID::None;
	player.GetComponent<AssetLoader_3pvModel>()->Load3pvModel(
	    inPerson.m_Character, {{inPerson.m_Weapon, 1, "", 30, 150, 0.5f}}, inPerson.m_Mask, inPerson.m_Armor, {},
	    [weaponType](PlayerDefs::PlayerCharacter, engine::SceneObject& inModel) {
		    // Set here because the animator belongs to the model, which is handed over by this
		    // callback. Show leaves this parameter alone.
		    inModel.GetComponent<engine::Animator>()->SetInteger("Weapon_Type", weaponType);
	    },
	    [this, hasMask](WeaponDefs::WeaponID, engine::SceneObject& inWeapon) {
		    // Only the weapons of people without a mask are remembered, and so switched on again
		    // at the start of each act.
		    if (!hasMask)
		    {
			    m_ShownWeapons.emplace_back(inWeapon);
		    }
	    });
}

engine::Task PeopleParade::ShowActs()
{
	// Starts over after the last act. With no acts at all, the task ends at once.
	while (!m_Acts.empty())
	{
		for (std::size_t i = 0; i < m_Acts.size(); ++i)
		{
			Show(m_Acts[i]);
			co_await engine::Seconds(m_Acts[i].m_Seconds);
			if (m_Acts[i].m_IsDeadly)
			{
				Revive();
			}
		}
	}
}

void PeopleParade::Show(const Act& inAct)
{
	if (m_Title)
	{
		m_Title->SetText(inAct.m_Name);
	}
	for (const engine::Ref<engine::SceneObject>& weapon : m_ShownWeapons)
	{
		weapon->SetActive(true);
	}
	for (const engine::Ref<engine::SceneObject>& player : m_Players)
	{
		engine::Animator* animator = player->GetComponent<AssetLoader_3pvModel>()->PlayerAnimator();
		if (animator == nullptr)
		{
			// Skips the rest for this player, including the damage of a deadly act.
			continue;
		}
		for (const engine::AnimatorParameter& parameter : animator->Parameters())
		{
			// Starting from the default undoes what the previous act has set, so an act lists only
			// the parameters that differ. If it names one twice, the later setting wins.
			float value = static_cast<float>(parameter.Default);
			for (const Setting& setting : inAct.m_Settings)
			{
				value = setting.m_Name == parameter.Name ? setting.m_Value : value;
			}
			// Depends on the person's weapon and not on the act, so the value from Dress has to
			// survive.
			if (parameter.Name != "Weapon_Type")
			{
				SetAnimatorValue(*animator, parameter, value);
			}
		}
		if (inAct.m_IsDeadly)
		{
			auto& status = *player->GetComponent<HumanStatus>();
			// One point more than the health that is left: at 100 the damage is 101.
			status.DoDamage(status.ActualHP() + 1.0f, inAct.m_Damage, nullptr);
		}
	}
}

void PeopleParade::Revive()
{
	for (std::size_t i = 0; i < m_Players.size(); ++i)
	{
		// The same formula as in Dress. m_Players has the order of m_People, so everyone returns
		// to their own place.
		const float place = static_cast<float>(i) - 0.5f * static_cast<float>(m_Players.size() - 1);
		m_Players[i]->SetLocalPosition({place * m_Gap, 0.0f, 0.0f});
		m_Players[i]->GetComponent<HumanStatus>()->Restart();
		// A player without this controller is still moved back and restarted.
		if (RagdollController* ragdoll = m_Players[i]->GetComponent<AssetLoader_3pvModel>()->PlayerModelController())
		{
			ragdoll->StandUp(false);
		}
	}
}

// m_Players and m_ShownWeapons are left out, as they are filled while the parade runs.
void PeopleParade::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Player", &PeopleParade::m_Player);
	outType.Field("m_People", &PeopleParade::m_People);
	outType.Field("m_Acts", &PeopleParade::m_Acts);
	outType.Field("m_Gap", &PeopleParade::m_Gap);
	outType.Field("m_Title", &PeopleParade::m_Title);
}

void PeopleParade::Person::Describe(engine::RecordDescription<Person>& outRecord)
{
	outRecord.Field("m_Character", &Person::m_Character);
	outRecord.Field("m_Mask", &Person::m_Mask);
	outRecord.Field("m_Armor", &Person::m_Armor);
	outRecord.Field("m_Weapon", &Person::m_Weapon);
	outRecord.Field("m_WeaponType", &Person::m_WeaponType);
}

void PeopleParade::Setting::Describe(engine::RecordDescription<Setting>& outRecord)
{
	outRecord.Field("m_Name", &Setting::m_Name);
	outRecord.Field("m_Value", &Setting::m_Value);
}

void PeopleParade::Act::Describe(engine::RecordDescription<Act>& outRecord)
{
	outRecord.Field("m_Name", &Act::m_Name);
	outRecord.Field("m_Seconds", &Act::m_Seconds);
	outRecord.Field("m_Settings", &Act::m_Settings);
	outRecord.Field("m_IsDeadly", &Act::m_IsDeadly);
	outRecord.Field("m_Damage", &Act::m_Damage);
}
