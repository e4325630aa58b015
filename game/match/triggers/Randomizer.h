#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
template <class Record>
class RecordDescription;
}

// Alternatives of how a corner of the level is furnished.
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

	// A draw by weight; -1 when there is nothing to draw from.
	int GetRadnomIndex() const;
	// Furnishes with that item and takes away what the others bring.
	void ActivateItem(int inIndex);
	// Leaves everything as the level has it.
	void Randommize() {}

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<RandomItem> m_Items;
};

// Asks all the randomizers below it at the start.
class RandomizerManager final : public engine::Component
{
public:
	void HandleCreated() override;
};
