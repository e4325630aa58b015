/*
 * Stages a row of dressed characters and plays a list of acts on them in an endless loop.
 * HandleStarted dresses everybody first and then starts the task, which shows an act, waits for
 * its duration and revives everyone if the act was deadly. Players are stored in the order of the
 * people, so one index serves both lists. Loader callbacks complete the models and collect
 * weapons, and an act skips a player who has no animator yet.
 */
#include "game/showroom/PeopleParade.h"

#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/ui/Label.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/looks/FaceAnimator.h"
#include "game/characters/looks/MaskShotHandler.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/net/schema/CombatEvents.h"
#include "game/weapons/thirdperson/BendModelAccordingAim.h"

using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;

namespace
{

// Makes the component known to the engine by name during static initialisation; nothing else here
// uses the constant.
const engine::Registration<PeopleParade> PEOPLE_PARADE_REGISTRATION("PeopleParade");

void SetAnimatorValue(engine::Animator& outAnimator, const engine::AnimatorParameter& inParameter, float inValue)
{
	switch (inParameter.Type)
	{
	case engine::AnimatorParameter::Kind::Float:
		outAnimator.SetFloat(inParameter.Hash, inValue);
		break;
	case engine::AnimatorParameter::Kind::Integer:
		outAnimator.SetInteger(inParameter.Hash, static_cast<int>(inValue));
		break;
	// Other kinds are set as switches: 0 is off, and any other value is on.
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
	// Centres the row on this object. Three people with a gap of 1.2 stand at -1.2, 0 and 1.2;
	// four stand at -1.8, -0.6, 0.6 and 1.8.
	const float place = static_cast<float>(inPlace) - 0.5f * static_cast<float>(m_People.size() - 1);
	player.SetLocalPosition({place * m_Gap, 0.0f, 0.0f});
	m_Players.emplace_back(player);
	const int weaponType = inPerson.m_WeaponType;
	const bool hasMask = inPerson.m_Mask != MaskDefs::MaskID::None;
	player.GetComponent<AssetLoader_3pvModel>()->Load3pvModel(
	    inPerson.m_Character, {{inPerson.m_Weapon, 1, "", 30, 150, 0.5f}}, inPerson.m_Mask, inPerson.m_Armor, {},
	    [weaponType, &player](PlayerDefs::PlayerCharacter, engine::SceneObject& inModel) {
		    inModel.GetComponent<engine::Animator>()->SetInteger("Weapon_Type", weaponType);
		    player.GetComponent<BendModelAccordingAim>()->AddTarget(inModel);
	    },
	    [this, hasMask](WeaponDefs::WeaponID, engine::SceneObject& inWeapon) {
		    // Only weapons of people without a mask are collected; Show activates these at the
		    // start of each act.
		    if (!hasMask)
		    {
			    m_ShownWeapons.emplace_back(inWeapon);
		    }
	    });
}

engine::Task PeopleParade::ShowActs()
{
	// An empty list must end the task: without an act there is no wait in the loop, and it would
	// spin without ever yielding.
	while (!m_Acts.empty())
	{
		for (std::size_t i = 0; i < m_Acts.size(); ++i)
		{
			Show(m_Acts[i]);
			co_await engine::Seconds(m_Acts[i].m_Seconds);
			// Reviving comes after the wait, so the death stays visible for the whole act and the
			// next one starts with living people.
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
	for (std::size_t i = 0; i < m_Players.size(); ++i)
	{
		engine::SceneObject& player = *m_Players[i];
		engine::Animator* animator = player.GetComponent<AssetLoader_3pvModel>()->PlayerAnimator();
		// Without an animator the player sits out the whole act, including its speech and death.
		// The bots below do not depend on this.
		if (animator == nullptr)
		{
			continue;
		}
		SetAnimator(*animator, inAct);
		player.GetComponent<BendModelAccordingAim>()->SetPitch(inAct.m_Pitch);
		Speak(i, inAct.m_Speech);
		Kill(player, inAct);
	}
	for (const engine::Ref<engine::SceneObject>& bot : m_Bots)
	{
		Kill(*bot, inAct);
	}
}

void PeopleParade::SetAnimator(engine::Animator& outAnimator, const Act& inAct)
{
	for (const engine::AnimatorParameter& parameter : outAnimator.Parameters())
	{
		// Each parameter starts from its default, so nothing set by the previous act carries over.
		// If an act names a parameter twice, the last setting wins; names that the animator lacks
		// have no effect.
		float value = static_cast<float>(parameter.Default);
		for (const Setting& setting : inAct.m_Settings)
		{
			value = setting.m_Name == parameter.Name ? setting.m_Value : value;
		}
		// This one belongs to the person, not to the act: Dress sets it when the model arrives,
		// and a reset here would undo that.
		if (parameter.Name != "Weapon_Type")
		{
			SetAnimatorValue(outAnimator, parameter, value);
		}
	}
}

void PeopleParade::Speak(std::size_t inPlace, const std::string& inLine)
{
	auto* mouth = m_Players[inPlace]->GetComponentInChildren<MouthAnimator>();
	if (inLine.empty() || mouth == nullptr)
	{
		return;
	}
	// The character's enumerator name is the folder. For Unknown and the speech "Hello", the clip
	// is "Sounds/Speech/English/Unknown/Hello", and the lip-sync data has the same ending under
	// LipSync.
	const std::string line = std::string(engine::EnumName(m_People[inPlace].m_Character)) + "/" + inLine;
	auto* source = mouth->GetComponent<engine::AudioSource>();
	// A source is added only if the mouth has none; later acts then find and reuse it.
	source = source != nullptr ? source : &mouth->Holder().AddComponent<engine::AudioSource>();
	source->SetClip(engine::Resources::Load<engine::AudioClip>("Sounds/Speech/English/" + line));
	source->Play();
	mouth->PlayLipSync(*source, "Sounds/Speech/English/LipSync/" + line);
}

void PeopleParade::Kill(engine::SceneObject& outPerson, const Act& inAct)
{
	if (!inAct.m_IsDeadly)
	{
		return;
	}
	auto& status = *outPerson.GetComponent<HumanStatus>();
	// The damage exceeds both pools together: with 100 HP, 50 SP and an overkill of 1 it is 151.
	// Raising m_Overkill makes the same death more violent in numbers only by that amount.
	status.DoDamage(status.ActualHP() + status.ActualSP() + inAct.m_Overkill, inAct.m_Damage, nullptr);
	auto* mask = outPerson.GetComponent<MaskShotHandler>();
	// The damage call carries no hit location, so the mask handler is told of the head shot
	// separately. Bots may lack this handler.
	if (inAct.m_IsHeadShot && mask != nullptr)
	{
		Player_DamageEvent shot;
		shot.SetIsHead(true);
		mask->HandleDamageEvent(shot);
	}
}

void PeopleParade::Revive()
{
	for (std::size_t i = 0; i < m_Players.size(); ++i)
	{
		// The same formula as in Dress, so everyone returns to the original place. Change both
		// together.
		const float place = static_cast<float>(i) - 0.5f * static_cast<float>(m_Players.size() - 1);
		m_Players[i]->SetLocalPosition({place * m_Gap, 0.0f, 0.0f});
		m_Players[i]->GetComponent<HumanStatus>()->Restart();
		m_Players[i]->GetComponent<MaskShotHandler>()->Restart();
		// The controller can be absent, for instance while no model is loaded; status and mask are
		// restarted regardless.
		if (RagdollController* ragdoll = m_Players[i]->GetComponent<AssetLoader_3pvModel>()->PlayerModelController())
		{
			ragdoll->StandUp(false);
		}
	}
	for (const engine::Ref<engine::SceneObject>& bot : m_Bots)
	{
		bot->GetComponent<HumanStatus>()->Restart();
	}
}

// m_Players and m_ShownWeapons are left out because they are filled at run time.
void PeopleParade::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Player", &PeopleParade::m_Player);
	outType.Field("m_People", &PeopleParade::m_People);
	outType.Field("m_Acts", &PeopleParade::m_Acts);
	outType.Field("m_Bots", &PeopleParade::m_Bots);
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

// Person, Setting and Act describe their own members, since the component holds them as nested
// records. A new member needs a line here to be known by name.
void PeopleParade::Act::Describe(engine::RecordDescription<Act>& outRecord)
{
	outRecord.Field("m_Name", &Act::m_Name);
	outRecord.Field("m_Seconds", &Act::m_Seconds);
	outRecord.Field("m_Settings", &Act::m_Settings);
	outRecord.Field("m_Pitch", &Act::m_Pitch);
	outRecord.Field("m_Speech", &Act::m_Speech);
	outRecord.Field("m_IsDeadly", &Act::m_IsDeadly);
	outRecord.Field("m_Overkill", &Act::m_Overkill);
	outRecord.Field("m_IsHeadShot", &Act::m_IsHeadShot);
	outRecord.Field("m_Damage", &Act::m_Damage);
}
