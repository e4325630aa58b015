#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "game/defs/characters/PlayerCharacter.h"

#include <string>

// Test scene for developers: a row of characters with different weapons, which change their poses.
class MenuModelsTesting final : public engine::Component
{
public:
	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Fill();
	engine::Task LoadCharacter(std::size_t inIndex);
	engine::Task LoadWeapon(std::string inWeapon);
	engine::Task ChangePoses();
	engine::Task ShowPose(engine::Ref<engine::SceneObject> inCharacter);

	PlayerDefs::PlayerCharacter m_Character = PlayerDefs::PlayerCharacter::Rigby;
	std::vector<engine::Ref<engine::SceneObject>> m_Transforms;
	int m_ChangePoseInterval = 10;

	int m_ActualPoseNumber = 1;
	std::vector<engine::Ref<engine::SceneObject>> m_CharacterGOs;
};
