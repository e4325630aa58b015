#include "unused/showroom/CharacterPreview.h"

#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/physics/CharacterController.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/characters/appearance/FaceAnimator.h"
#include "game/characters/appearance/MaskShotHandler.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/models/AssetLoader_3pvModel.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/defs/characters/PlayerAnimationDefs.h"
#include "game/net/schema/CombatEvents.h"
#include "game/presentation/cameras/ScreenshotDelay.h"
#include "game/weapons/holders/Weapon3PVManipulatorBase.h"
#include "game/weapons/thirdperson/BendModelAccordingAim.h"
#include "game/weapons/thirdperson/ShooterComponent3PV.h"

#include <fmt/core.h>

#include <algorithm>

using Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;

namespace
{

const engine::Registration<CharacterPreview> CHARACTER_PREVIEW_REGISTRATION("CharacterPreview");
const engine::Registration<ActView> ACT_VIEW_REGISTRATION("ActView");

// Characters that were killed take so long to disappear and stand up again.
constexpr float SECONDS_TO_STAND_UP = 2.6f;
constexpr float SECONDS_TO_REST = 0.4f;
constexpr auto MASK_EQUIP = static_cast<float>(PlayerAnimationDefs::POI::MaskEquip);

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
	default:
		outAnimator.SetBool(inParameter.Hash, inValue != 0.0f);
	}
}

engine::Vector3 AimOf(const engine::SceneObject& inPerson)
{
	return inPerson.TransformPoint({0.0f, 1.4f, 20.0f});
}

} // namespace

void CharacterPreview::HandleCreated()
{
	for (std::size_t i = 0; m_Views && i < m_Acts.size(); ++i)
	{
		AddViews(i);
	}
}

void CharacterPreview::AddViews(std::size_t inAct)
{
	const Act& act = m_Acts[inAct];
	const std::vector<float> moments = act.m_Pictures.empty() ? std::vector{0.6f * act.m_Seconds} : act.m_Pictures;
	for (std::size_t i = 0; i < moments.size(); ++i)
	{
		const std::string name = fmt::format("{:02} {}{}", inAct + 1, act.m_Name, std::string(i, '+'));
		engine::SceneObject& object = engine::SceneObject::Create(name, m_Views.Get());
		object.SetActive(false);
		object.AddComponent<ScreenshotDelay>().SetSeconds(SecondsBefore(act) + moments[i]);
		auto& view = object.AddComponent<ActView>();
		view.m_Preview = this;
		view.m_Act = inAct;
		view.m_Moment = moments[i];
	}
}

void CharacterPreview::HandleStarted()
{
	for (std::size_t i = 0; i < m_People.size(); ++i)
	{
		SpawnCharacter(m_People[i], i);
	}
	m_Show = StartTask(ShowActs());
}

void CharacterPreview::BeginPicture(std::size_t inAct, float inMoment)
{
	m_Show.Stop();
	Look(nullptr);
	m_Show = StartTask(TakePicture(m_Acts[inAct], inMoment));
}

void CharacterPreview::EndPicture(std::size_t inAct)
{
	m_Show.Stop();
	End(m_Acts[inAct]);
}

engine::Task CharacterPreview::TakePicture(const Act& inAct, float inMoment)
{
	Show({});
	co_await engine::Seconds(SecondsBefore(inAct));
	Show(inAct);
	// Frames without a camera cost next to nothing.
	constexpr float SECONDS_TO_LOOK = 0.1f;
	co_await engine::Seconds(inMoment - SECONDS_TO_LOOK);
	Look(&inAct);
}

float CharacterPreview::SecondsBefore(const Act& inAct)
{
	return inAct.m_IsDeadly ? SECONDS_TO_STAND_UP : SECONDS_TO_REST;
}

void CharacterPreview::Look(const Act* inAct)
{
	const engine::Camera* wanted = inAct != nullptr && inAct->m_Eye ? inAct->m_Eye.Get() : nullptr;
	if (inAct != nullptr && wanted == nullptr && !m_Eyes.empty())
	{
		wanted = m_Eyes.front().Get();
	}
	for (const engine::Ref<engine::Camera>& eye : m_Eyes)
	{
		eye->SetEnabled(eye.Get() == wanted);
	}
}

engine::Vector3 CharacterPreview::PositionOf(std::size_t inPlace) const
{
	const int place = static_cast<int>(inPlace);
	const int length = std::min(m_PerRow, static_cast<int>(m_People.size()));
	const float side = static_cast<float>(place % m_PerRow) - 0.5f * static_cast<float>(length - 1);
	return m_NextRow * static_cast<float>(place / m_PerRow) + engine::Vector3{side * m_Gap, 0.0f, 0.0f};
}

void CharacterPreview::SpawnCharacter(const Person& inPerson, std::size_t inPlace)
{
	engine::SceneObject& player = *m_Player.Instantiate(&Holder());
	player.SetLocalPosition(PositionOf(inPlace));
	player.SetLocalEuler({0.0f, m_Turn, 0.0f});
	m_Players.emplace_back(player);
	m_Weapons.emplace_back();
	const int weaponType = inPerson.m_WeaponType;
	const bool hasMask = inPerson.m_Mask != MaskDefs::MaskID::None;
	player.GetComponent<AssetLoader_3pvModel>()->Load3pvModel(
	    inPerson.m_Character, {{inPerson.m_Weapon, 1, "", 30, 150, 0.5f}}, inPerson.m_Mask, inPerson.m_Armor, {},
	    [weaponType, &player](PlayerDefs::PlayerCharacter, engine::SceneObject& inModel) {
		    inModel.GetComponent<engine::Animator>()->SetInteger("Weapon_Type", weaponType);
		    player.GetComponent<BendModelAccordingAim>()->AddTarget(inModel);
	    },
	    [this, inPlace, hasMask, &player](WeaponDefs::WeaponID, engine::SceneObject& inWeapon) {
		    m_Weapons[inPlace] = inWeapon.GetComponent<ShooterComponent3PV>();
		    m_Weapons[inPlace]->SetupShooter(*player.GetComponentInChildren<BaseBrain_Component>()->GetBrain(),
		                                     player.GetComponent<engine::CharacterController>());
		    if (!hasMask)
		    {
			    StartTask(ShowWeapon(inWeapon));
		    }
	    });
}

engine::Task CharacterPreview::ShowWeapon(engine::Ref<engine::SceneObject> inWeapon)
{
	// The weapon is hidden right after it was loaded, until the mask is on.
	co_await engine::NextFrame();
	inWeapon->SetActive(true);
}

engine::Task CharacterPreview::ShowActs()
{
	while (!m_Acts.empty())
	{
		for (std::size_t i = 0; i < m_Acts.size(); ++i)
		{
			Look(&m_Acts[i]);
			Show({});
			co_await engine::Seconds(SecondsBefore(m_Acts[i]));
			Show(m_Acts[i]);
			co_await engine::Seconds(m_Acts[i].m_Seconds);
			End(m_Acts[i]);
		}
	}
}

void CharacterPreview::Show(const Act& inAct)
{
	if (m_Title)
	{
		m_Title->SetText(inAct.m_Name);
	}
	for (std::size_t i = 0; i < m_Players.size(); ++i)
	{
		engine::SceneObject& player = *m_Players[i];
		engine::Animator* animator = player.GetComponent<AssetLoader_3pvModel>()->PlayerAnimator();
		if (animator == nullptr)
		{
			continue;
		}
		SetAnimator(*animator, inAct, m_People[i].m_Mask != MaskDefs::MaskID::None);
		Fire(i, inAct.m_IsFiring);
		player.GetComponent<BendModelAccordingAim>()->SetPitch(inAct.m_Pitch);
		Speak(i, inAct.m_Speech);
		if (auto* eyes = player.GetComponentInChildren<EyeAnimator>())
		{
			eyes->SetIsBlinking(inAct.m_IsBlinking);
		}
		Kill(player, inAct);
	}
	for (const engine::Ref<engine::SceneObject>& bot : m_Bots)
	{
		// Bots fire, reload and throw when their animation does.
		SetAnimator(*bot->GetComponent<engine::Animator>(), inAct, false);
		auto* holder = bot->GetComponent<Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorBase>();
		holder->SetTargetPosition(AimOf(*bot));
		Kill(*bot, inAct);
	}
}

void CharacterPreview::Fire(std::size_t inPlace, bool inIsFiring)
{
	ShooterComponent3PV* weapon = m_Weapons[inPlace].Get();
	if (weapon != nullptr && inIsFiring)
	{
		weapon->BeginFire(Position(AimOf(*m_Players[inPlace])), ShooterComponent3PV::FireMode::Standart);
	}
	else if (weapon != nullptr)
	{
		weapon->StopFire(ShooterComponent3PV::FireMode::Standart);
	}
}

void CharacterPreview::End(const Act& inAct)
{
	if (inAct.m_IsDeadly)
	{
		Revive();
	}
}

void CharacterPreview::SetAnimator(engine::Animator& outAnimator, const Act& inAct, bool inHasMask)
{
	for (const engine::AnimatorParameter& parameter : outAnimator.Parameters())
	{
		float value = static_cast<float>(parameter.Default);
		for (const Setting& setting : inAct.m_Settings)
		{
			value = setting.m_Name == parameter.Name ? setting.m_Value : value;
		}
		if (parameter.Name == "POI" && value == MASK_EQUIP && !inHasMask)
		{
			value = 0.0f;
		}
		if (parameter.Name != "Weapon_Type")
		{
			SetAnimatorValue(outAnimator, parameter, value);
		}
	}
}

void CharacterPreview::Speak(std::size_t inPlace, const std::string& inLine)
{
	auto* mouth = m_Players[inPlace]->GetComponentInChildren<MouthAnimator>();
	if (inLine.empty() || mouth == nullptr)
	{
		return;
	}
	const std::string line = std::string(engine::EnumName(m_People[inPlace].m_Character)) + "/" + inLine;
	auto* source = mouth->GetComponent<engine::AudioSource>();
	source = source != nullptr ? source : &mouth->Holder().AddComponent<engine::AudioSource>();
	source->SetClip(engine::Resources::Load<engine::AudioClip>("Sounds/Speech/English/" + line));
	source->Play();
	mouth->PlayLipSync(*source, "Sounds/Speech/English/LipSync/" + line);
}

void CharacterPreview::Kill(engine::SceneObject& outPerson, const Act& inAct)
{
	if (!inAct.m_IsDeadly)
	{
		return;
	}
	auto& status = *outPerson.GetComponent<HumanStatus>();
	// A single hit that takes all health would make the character go limp immediately.
	constexpr float LAST_HEALTH = 1.0f;
	status.DoDamage(status.ActualHP() + status.ActualSP() - LAST_HEALTH, DestructionDefs::DamageType::Script, nullptr);
	status.DoDamage(LAST_HEALTH + inAct.m_Overkill, inAct.m_Damage, nullptr);
	auto* mask = outPerson.GetComponent<MaskShotHandler>();
	if (inAct.m_IsHeadShot && mask != nullptr)
	{
		Player_DamageEvent shot;
		shot.SetIsHead(true);
		mask->HandleDamageEvent(shot);
	}
}

void CharacterPreview::Revive()
{
	for (std::size_t i = 0; i < m_Players.size(); ++i)
	{
		m_Players[i]->SetLocalPosition(PositionOf(i));
		m_Players[i]->GetComponent<HumanStatus>()->Restart();
		m_Players[i]->GetComponent<MaskShotHandler>()->Restart();
		if (RagdollController* ragdoll = m_Players[i]->GetComponent<AssetLoader_3pvModel>()->PlayerModelController())
		{
			ragdoll->StandUp(false);
		}
	}
	for (const engine::Ref<engine::SceneObject>& bot : m_Bots)
	{
		// As the object pool does before a respawn.
		bot->SetActive(false);
		bot->SetActive(true);
		bot->GetComponent<HumanStatus>()->Restart();
	}
}

void CharacterPreview::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Player", &CharacterPreview::m_Player);
	outType.Field("m_People", &CharacterPreview::m_People);
	outType.Field("m_Acts", &CharacterPreview::m_Acts);
	outType.Field("m_Bots", &CharacterPreview::m_Bots);
	outType.Field("m_Gap", &CharacterPreview::m_Gap);
	outType.Field("m_Turn", &CharacterPreview::m_Turn);
	outType.Field("m_PerRow", &CharacterPreview::m_PerRow);
	outType.Field("m_NextRow", &CharacterPreview::m_NextRow);
	outType.Field("m_Eyes", &CharacterPreview::m_Eyes);
	outType.Field("m_Views", &CharacterPreview::m_Views);
	outType.Field("m_Title", &CharacterPreview::m_Title);
}

void CharacterPreview::Person::Describe(engine::RecordDescription<Person>& outRecord)
{
	outRecord.Field("m_Character", &Person::m_Character);
	outRecord.Field("m_Mask", &Person::m_Mask);
	outRecord.Field("m_Armor", &Person::m_Armor);
	outRecord.Field("m_Weapon", &Person::m_Weapon);
	outRecord.Field("m_WeaponType", &Person::m_WeaponType);
}

void CharacterPreview::Setting::Describe(engine::RecordDescription<Setting>& outRecord)
{
	outRecord.Field("m_Name", &Setting::m_Name);
	outRecord.Field("m_Value", &Setting::m_Value);
}

void CharacterPreview::Act::Describe(engine::RecordDescription<Act>& outRecord)
{
	outRecord.Field("m_Name", &Act::m_Name);
	outRecord.Field("m_Seconds", &Act::m_Seconds);
	outRecord.Field("m_Pictures", &Act::m_Pictures);
	outRecord.Field("m_Eye", &Act::m_Eye);
	outRecord.Field("m_Settings", &Act::m_Settings);
	outRecord.Field("m_Pitch", &Act::m_Pitch);
	outRecord.Field("m_Speech", &Act::m_Speech);
	outRecord.Field("m_IsBlinking", &Act::m_IsBlinking);
	outRecord.Field("m_IsFiring", &Act::m_IsFiring);
	outRecord.Field("m_IsDeadly", &Act::m_IsDeadly);
	outRecord.Field("m_Overkill", &Act::m_Overkill);
	outRecord.Field("m_IsHeadShot", &Act::m_IsHeadShot);
	outRecord.Field("m_Damage", &Act::m_Damage);
}

void ActView::HandleDisabled()
{
	if (m_Preview)
	{
		m_Preview->EndPicture(m_Act);
	}
}
