#pragma once

#include "engine/core/Task.h"
#include "engine/tween/Tween.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/player/PlayerRecords.h"

#include <array>
#include <string>
#include <vector>

namespace engine
{
class Image;
class Label;
class RawImage;
} // namespace engine

class Menu3DItemsManager;
class Menu3DObjectsManager;
class UiLoadoutBuildConfig;
class UiLoadoutBuildItem;
class UiLoadoutCustomGrid;
class UiSkinSelectionList;

// What a build looks like: the skins of its weapons and of the armour, the mask, and how the character stands. The
// player takes something from the grid, or first tries it on in the near view.
class UiLoadoutCustomization final : public engine::Component
{
public:
	enum class CustomScreen
	{
		Main = 0,
		Zoomed = 1
	};

	// From the screen of the same build.
	void LoadBuildCustom(UiLoadoutBuildConfig& inBuild);
	void OnCustomItemSelected(int inToggleId);
	void BuildUpdate();
	void OnInfoButtonSelected();
	void ApplySkinAndClose();
	void TabChange(bool inIsOn);
	// False when it only left the near view.
	bool TryClose();
	void Exit();
	void ForceFullClose();

	void HandleCreated() override;
	void HandleEnabled() override { _isClosing = false; }
	void HandleDisabled() override { _isClosing = false; }
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	using TokenList = std::vector<TokenDataPtr>;

	// What stands on the stage: an item in its skin, or the character in a pose.
	struct Look
	{
		Category Kind = Category::Primary;
		std::string Item;
		int Variant = 0; // the number of the skin or of the pose

		bool operator==(const Look&) const = default;
		bool IsWorn() const { return Kind == Category::Armor || Kind == Category::Character; }
	};

	static constexpr const char* NO_ARMOUR = "Suit"; // nothing that could have a skin

	LoadoutBuildData& Build();
	void FillBuild();
	void MarkSelected(int inToggleId);
	void FillCustomizationGrid(Category inCategory, const std::string& inItemId);
	static TokenList ListMasks(const std::string& inPresent);
	void Show3DItem(const TokenDataPtr& inToken, const SelectedLoadoutItem& inSelected, bool inReloads);
	// What the build says of that kind.
	Look LookOfBuild(Category inCategory);
	void Show(const Look& inLook);
	void Take(const Look& inLook);
	void ShowSkinIcon(Category inCategory);
	// Of what the build keeps a skin for.
	std::string* SkinnedItem(Category inCategory);
	int* SkinOf(Category inCategory);
	int GetCurrentSkin(Category inCategory);
	void ShowSkinName(Category inCategory);

	// --- The near view ---
	engine::Task ShowPaletteGrid(std::string inSelectedId, TokenList inEntries);
	void OnSkinPaletteSelected(const std::string& inItemId, int inSkinId);
	void OnReturnFromSkinSelection(int inToggleId);
	void ZoomObjects(bool inIsIn);
	void SlidePanels(bool inIsOut, double inSeconds);

	UiLoadoutBuildItem& SelectedSlot() const { return *CustomItems[static_cast<std::size_t>(_currentSelection)]; }

	engine::Ref<UiLoadoutCustomGrid> ItemGrid;
	std::vector<engine::Ref<UiLoadoutBuildItem>> CustomItems;
	engine::Ref<engine::RawImage> PrimarySkinImage;
	engine::Ref<engine::RawImage> SecondarySkinImage;
	engine::Ref<engine::RawImage> ArmorSkinImage;
	engine::Ref<engine::RawImage> PoseImage;
	engine::Ref<Menu3DObjectsManager> ObjectsManager;
	engine::Ref<Menu3DItemsManager> ItemsManager;
	engine::Ref<engine::SceneObject> CharacterRenderArea;
	engine::Ref<engine::SceneObject> ItemRenderArea;
	engine::Ref<UiSkinSelectionList> PaletteGrid; // of the near view
	engine::Ref<engine::Label> SkinName;
	engine::Ref<engine::Label> ItemType;
	engine::Ref<engine::Label> ItemName;
	engine::Ref<engine::SceneObject> ConfigPanel; // these make room for the near view
	engine::Ref<engine::SceneObject> InfoPanel;
	engine::Ref<engine::SceneObject> TabsPanel;

	CustomScreen _screen = CustomScreen::Main;
	engine::Ref<UiLoadoutBuildConfig> m_BuildConfig; // has the build
	float _configStartPos = 0.0f;
	float m_InfoStartPos = 0.0f;
	float _tabsStartPos = 0.0f;
	std::array<engine::Tween, 3> m_Slides;
	int _currentSelection = 0;
	Look m_Shown;
	bool _isClosing = false;
	std::array<SpriteLoader::RequestHolder, 3> m_RequestHolders; // of the skins' pictures
};
