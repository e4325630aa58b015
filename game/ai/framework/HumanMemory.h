#pragma once

#include "game/ai/framework/BaseMemory.h"
#include "game/core/messages/SmartValue.h"
#include "game/defs/characters/DestructionDefs.h"

// What the brain of a human knows.
class HumanMemory final : public BaseMemory
{
public:
	static constexpr auto NO_DAMAGE_TYPE = static_cast<DestructionDefs::DamageType>(-1);

	// What a script wants of the body.
	struct Script
	{
		// Set to a type of damage, it kills the human by that.
		SmartData::Observed::SmartValue<DestructionDefs::DamageType> SimulateDeath{NO_DAMAGE_TYPE};
	};

	using BaseMemory::BaseMemory;

	engine::Ref<engine::SceneObject> HeadTransform;
	engine::Ref<engine::SceneObject> ChestTransform;
	HumanMemory::Script Script;

	engine::SceneObject* GetShootAtTransform() const override { return ChestTransform.Get(); }
	engine::SceneObject* GetCriticalShootAtTransform() const override { return HeadTransform.Get(); }
};
