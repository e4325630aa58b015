#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
template <class Record>
class RecordDescription;
}

// Variants of how a part of the level is furnished.
class Randomizer final : public engine::Component
{
public:
	struct RandomItem
	{
		std::vector<engine::Ref<engine::SceneObject>> m_SceneObjectsActivate;
		std::vector<engine::Ref<engine::SceneObject>> m_SceneObjectsDeactivate;
		float m_Weight = 1.0f;

		static void Describe(engine::RecordDescription<RandomItem>& outRecord);
	};

	// Weighted random choice. Returns -1 if there are no items.
	int GetRadnomIndex() const;
	// Activates the objects of that item, and deactivates those of the others.
	void ActivateItem(int inIndex);
	// Does nothing: everything stays as set in the level.
	void Randommize() {}

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<RandomItem> m_Items;
};

// Runs all randomizers below it on creation.
class RandomizerManager final : public engine::Component
{
public:
	void HandleCreated() override;
};
