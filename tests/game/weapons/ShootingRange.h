#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/characters/health/HumanStatus.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/weapons/bullets/Bullet.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

// Fixture without a network, to put characters and walls in the way of shots.
class ShootingRange : public testing::Test
{
protected:
	using Side = TeamAIDefs::Side;

	ShootingRange()
	{
		ItemFactory::Weapons::GetWeaponDescription(WeaponDefs::WeaponID::M16); // while the catalogue exists
		engine::SceneObject::Create("Teams").AddComponent<TeamAIManager_Component>();
		m_Human = MakeTemplate("Human", R"(
<Object name="Human">
	<HumanStatus><m_BodyPartStatuses><Item>Head</Item><Item>Chest</Item></m_BodyPartStatuses></HumanStatus>
	<Object name="Brain"><HumanBrain_Component m_Type="DeltaSoldier" m_ChestTransform="../Chest" m_HeadTransform="../Head"/></Object>
	<Object name="Head" position="0 1.7 0" layer="17"><BodyPartStatus m_BoneType="Head" m_RootBodyPartStatus=".."/><BoxCollider Size="0.3 0.3 0.3"/></Object>
	<Object name="Chest" position="0 1.2 0" layer="17"><BodyPartStatus m_BoneType="Chest" m_RootBodyPartStatus=".."/><BoxCollider Size="0.5 0.6 0.3"/></Object>
</Object>)");
	}

	HumanStatus& PutHuman(Side inSide, const engine::Vector3& inPosition)
	{
		engine::SceneObject& body = *m_Human.Instantiate(inPosition, {});
		auto& status = *body.GetComponent<HumanStatus>();
		for (BodyPartStatus* part : body.GetComponentsInChildren<BodyPartStatus>())
		{
			if (part != &status)
			{
				part->AddTransferTarget(status);
			}
		}
		status.ResetHP(1000.0f);
		status.ResetSP(0.0f);
		TeamAIManager_Component::Instance()->ChangeBrainSide(BrainOf(status), inSide);
		return status;
	}
	static BasicBrain& BrainOf(const HumanStatus& inHuman)
	{
		return *inHuman.GetComponentInChildren<HumanBrain_Component>(true)->GetBrain();
	}
	static float Lost(const HumanStatus& inHuman) { return 1000.0f - inHuman.ActualHP(); }

	// Puts up a wall across the z axis, 10 cm thick.
	static engine::SceneObject& PutWall(float inZ)
	{
		engine::SceneObject& wall = engine::SceneObject::Create("Wall");
		wall.SetPosition({0.0f, 0.0f, inZ});
		wall.AddComponent<engine::BoxCollider>().SetSize({10.0f, 10.0f, 0.1f});
		return wall;
	}

private:
	engine::Template m_Human;
};
