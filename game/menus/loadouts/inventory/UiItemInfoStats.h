#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "engine/maths/Shapes.h"
#include "game/backend/player/PlayerRecords.h"

#include <string>

namespace engine
{
class Label;
}

class UiLoadoutStatsItem;

// A cell in the columns beside an item's stats.
class UiInfoStatsItem final : public engine::Component
{
public:
	void Set(const std::string& inText, int inIndex, bool inIsGreen);
	void Set(const std::string& inText, int inIndex, const engine::Color& inColor);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Label> Number;
	engine::Ref<engine::SceneObject> Bg;
};

// An item's stats at its level, one per row. Further columns show the gain of the next level and the difference to
// another item of its kind.
class UiItemInfoStats final : public engine::Component
{
public:
	// Owned is nullptr if the player doesn't have the item.
	struct Subject
	{
		TokenDataPtr Token;
		const InventoryItem* Owned = nullptr;
	};

	void LoadItemInfoStats(const Subject& inItem) { LoadItemInfoStats(inItem, Subject()); }
	void LoadItemInfoStats(const Subject& inItem, const Subject& inOther);
	void ClearGrid();

	static void Describe(engine::TypeDescription& outType);

private:
	void SetWeaponStats(const Subject& inItem, bool inIsSecondary, const Subject& inOther);
	void SetThrowStats(const Subject& inItem, const Subject& inOther);
	void SetArmorStats(const Subject& inItem, const Subject& inOther);
	void SetAbilityStats(const Subject& inItem);
	void SetCharacterStats(const Subject& inItem);

	// Return the index of the new row.
	int AddItem(const std::string& inTitleKey, const std::string& inNumber);
	int AddItemWithTitle(const std::string& inTitle, const std::string& inNumber);
	void AddText(const std::string& inText, int inIndex);
	// Less is better for reload time and spread.
	enum class Better
	{
		More,
		Less
	};
	void AddDelta(float inValue, int inIndex, Better inBetter = Better::More);
	void AddDelta(int inValue, int inIndex);
	void AddDeltaText(int inSign, const std::string& inAmount, int inIndex, Better inBetter);
	// Show the column and return true if there is a next level, or another item to compare with.
	bool BeginUpgrade(const Subject& inItem);
	bool BeginDelta(const Subject& inOther);
	// Aligns the visible columns to the right edge. The rows get the remaining width.
	void AlignColumns();

	engine::Ref<engine::Label> Title;
	engine::Template StatsItemTemplate;
	engine::Template StatsNumberTemplate;
	engine::Ref<engine::SceneObject> GridStats;
	engine::Ref<engine::SceneObject> GridUpgrade; // its parent is the column
	engine::Ref<engine::SceneObject> GridDelta;
	engine::Ref<engine::SceneObject> BarUpgrade;
	engine::Ref<engine::SceneObject> BarFav;
	engine::Ref<engine::SceneObject> BarDelta;
	engine::Ref<engine::Label> m_ComparedWith; // on the column with the differences
	int m_Rows = 0;
};
