#pragma once

#include "apps/scripted/ScriptedInput.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/physics/Collider.h"
#include "game/ExecutionOrder.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponDataHolder.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/player/control/InputManager_Wrapper.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/server/host/NextGameHandler.h"
#include "game/settings/options/SettingsManager.h"
#include "tests/support/Frames.h"

// A wide floor and one local player without a network, controlled by a scripted mouse and keyboard.
class FirstPersonScene
{
public:
	FirstPersonScene()
	{
		SetUpExecutionOrder();
		Settings::SettingsManager::Init();
		engine::Input::SetSource(&Input);
		engine::SceneObject& ground = engine::SceneObject::Create("Ground");
		ground.SetPosition({0.0f, -0.5f, 0.0f});
		ground.AddComponent<engine::BoxCollider>().SetSize({400.0f, 1.0f, 400.0f});
		engine::SceneObject& managers = engine::SceneObject::Create("Managers");
		managers.AddComponent<InputSystem::InputManager_Wrapper>();
		managers.AddComponent<CameraProfileManager>();
		engine::Template::Load("Level/Assets").Instantiate();
	}
	~FirstPersonScene() { engine::Input::SetSource(nullptr); }

	// Replaces the player with a new one who holds this weapon.
	void Spawn(WeaponDefs::WeaponID inWeapon)
	{
		if (Player)
		{
			Player->Destroy();
			RunFrame();
		}
		NextGameHandler::IsRejoinedMatch = true; // skips putting on the mask
		engine::SceneObject* body = engine::Template::Load("Players/Own").Instantiate();
		Player = *body;
		std::vector<WeaponDataHolder> weapons{{inWeapon, Level, "", 0, 0, 1.0f}};
		for (const WeaponDefs::WeaponID other : Others)
		{
			weapons.push_back({other, Level, "", 0, 0, 1.0f});
		}
		body->GetComponent<PlayerData_Wrapper>()->CreateInventory(PlayerDefs::PlayerCharacter::Marlow, weapons, Mask,
		                                                          Ability, {}, nullptr);
		body->SetActive(true);
		for (int left = BlinkAfter; left >= 0; --left)
		{
			body->SetActive(left > 0);
			RunFrame();
		}
		body->SetActive(true);
		for (int i = 0; i < 300 && (Weapon() == nullptr || Selector().IsChangingWeapon()); ++i)
		{
			if (Weapon() == nullptr)
			{
				Selector().SelectWeapon(inWeapon, true);
			}
			RunFrame();
		}
		RunSeconds(0.5);
	}

	WeaponSelector& Selector() const { return *Player->GetComponentInChildren<WeaponSelector>(); }
	WeaponController* Weapon() const
	{
		WeaponController* weapon = Selector().GetCurrentWeaponController();
		return weapon != nullptr && weapon->m_WeaponID != WeaponDefs::WeaponID::Mask ? weapon : nullptr;
	}

	ScriptedInput Input;
	AbilityType Ability = AbilityType::Unknown; // of the next player
	MaskDefs::MaskID Mask = MaskDefs::MaskID::None;
	std::int16_t Level = 1;                   // level of the next player's weapons
	int BlinkAfter = -1;                      // frames until the next player is briefly deactivated
	std::vector<WeaponDefs::WeaponID> Others; // further weapons of the next player
	engine::Ref<engine::SceneObject> Player;
};
