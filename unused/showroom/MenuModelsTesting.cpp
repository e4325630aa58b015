#include "unused/showroom/MenuModelsTesting.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/menus/loadouts/turntable/MenuModelParts.h"
#include "game/menus/loadouts/turntable/MenuModels.h"

#include <iterator>

using engine::SceneObject;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<MenuModelsTesting> MENU_MODELS_TESTING_REGISTRATION("MenuModelsTesting");

constexpr int POSE_COUNT = 5;

// One for each character except the first, which is unarmed.
constexpr WeaponID WEAPONS[] = {WeaponID::Drummond60, WeaponID::M16,     WeaponID::G36,        WeaponID::SPAS12,
                                WeaponID::AK5,        WeaponID::AK74,    WeaponID::Valverde10, WeaponID::Kestrel77,
                                WeaponID::Volkov10G,  WeaponID::Selenko, WeaponID::Morrow55};

} // namespace

void MenuModelsTesting::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Character", &MenuModelsTesting::m_Character);
	outType.Field("m_Transforms", &MenuModelsTesting::m_Transforms);
	outType.Field("m_ChangePoseInterval", &MenuModelsTesting::m_ChangePoseInterval);
}

void MenuModelsTesting::HandleStarted()
{
	if (MenuModels::Instance() != nullptr)
	{
		StartTask(Fill());
	}
}

engine::Task MenuModelsTesting::Fill()
{
	co_await LoadCharacter(0);
	SceneObject* first = MenuModels::Instance()->LastLoadedSceneObject();
	if (auto* animator = first != nullptr ? first->GetComponentInChildren<engine::Animator>() : nullptr)
	{
		animator->SetInteger(MenuModelParts::WEAPON_ID, static_cast<int>(WeaponID::Hands));
	}
	for (std::size_t i = 0; i < std::size(WEAPONS); ++i)
	{
		co_await LoadCharacter(i + 1);
		co_await LoadWeapon(std::string(engine::EnumName(WEAPONS[i])));
	}
	StartTask(ChangePoses());
}

engine::Task MenuModelsTesting::LoadCharacter(std::size_t inIndex)
{
	MenuModels* models = MenuModels::Instance();
	const engine::Ref<SceneObject> place = inIndex < m_Transforms.size() ? m_Transforms[inIndex] : nullptr;
	co_await models->LoadItem(std::string(engine::EnumName(m_Character)), SpriteLoader::ItemType::Character,
	                          SpriteLoader::SideFilter::Heister, true, m_Character, place, false, false, 0);
	if (SceneObject* character = models->LastLoadedSceneObject())
	{
		m_CharacterGOs.emplace_back(character);
		StartTask(ShowPose(character));
	}
}

engine::Task MenuModelsTesting::LoadWeapon(std::string inWeapon)
{
	co_await MenuModels::Instance()->LoadItem(inWeapon, SpriteLoader::ItemType::PrimaryWeapon,
	                                          SpriteLoader::SideFilter::Heister, true, m_Character, nullptr, false,
	                                          false, 0);
}

engine::Task MenuModelsTesting::ChangePoses()
{
	while (IsEnabled())
	{
		co_await engine::Seconds(m_ChangePoseInterval);
		m_ActualPoseNumber = m_ActualPoseNumber % POSE_COUNT + 1;
		for (const engine::Ref<SceneObject>& character : m_CharacterGOs)
		{
			StartTask(ShowPose(character));
		}
	}
}

engine::Task MenuModelsTesting::ShowPose(engine::Ref<SceneObject> inCharacter)
{
	const engine::Ref<engine::Animator> animator =
	    inCharacter ? inCharacter->GetComponentInChildren<engine::Animator>() : nullptr;
	while (animator && !animator->IsInitialized())
	{
		co_await engine::NextFrame();
	}
	if (animator)
	{
		animator->SetInteger(MenuModelParts::MENU_IDLE, m_ActualPoseNumber);
	}
}
