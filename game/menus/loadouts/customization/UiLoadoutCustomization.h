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
class UiRect;
} // namespace engine

class Menu3DItemsManager;
class Menu3DObjectsManager;
class UiLoadoutBuildConfig;
class UiLoadoutBuildItem;
class UiLoadoutCustomGrid;
class UiSkinSelectionList;

// Customization of a build: skins of its weapons and armour, mask and pose. The player takes an entry of the grid, or
// first previews it in the close-up.
class UiLoadoutCustomization final : public engine::Component
{
public:
	enum class CustomScreen
	{
		Main = 0,
		Zoomed = 1
	};

	// inBuild is the screen that owns the build.
	void LoadBuildCustom(UiLoadoutBuildConfig& inBuild);
	void OnCustomItemSelected(int inToggleId);
	void BuildUpdate();
	void OnInfoButtonSelected();
	void ApplySkinAndClose();
	bool IsCloseUp() const { return _screen == CustomScreen::Zoomed; }
	void TabChange(bool inIsOn);
	// Returns false if it only left the close-up.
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

	// What the 3D preview shows: an item in a skin, or the character in a pose.
	struct Look
	{
		Category Kind = Category::Primary;
		std::string Item;
		int Variant = 0; // number of the skin or pose

		bool operator==(const Look&) const = default;
		bool IsWorn() const { return Kind == Category::Armor || Kind == Category::Character; }
	};

	static constexpr const char* NO_ARMOUR = "Suit"; // means no armour, so it has no skins

	LoadoutBuildData& Build();
	void FillBuild();
	void MarkSelected(int inToggleId);
	void FillCustomizationGrid(Category inCategory, const std::string& inItemId);
	static TokenList ListMasks(const std::string& inPresent);
	void Show3DItem(const TokenDataPtr& inToken, const SelectedLoadoutItem& inSelected, bool inReloads);
	// The build's current choice in that category.
	Look LookOfBuild(Category inCategory);
	void Show(const Look& inLook);
	void ApplyLook(const Look& inLook);
	void ShowSkinIcon(Category inCategory);
	// Return nullptr if the category has no skins.
	std::string* SkinnedItem(Category inCategory);
	int* SkinOf(Category inCategory);
	int GetCurrentSkin(Category inCategory);
	void ShowSkinName(Category inCategory);

	// --- The close-up (UiLoadoutNearView.cpp) ---
	engine::Task ShowPaletteGrid(std::string inSelectedId, TokenList inEntries);
	void OnSkinPaletteSelected(const std::string& inItemId, int inSkinId);
	void OnReturnFromSkinSelection(int inToggleId);
	void ZoomObjects(bool inIsIn);
	void SlidePanels(bool inIsOut, double inSeconds);

	UiLoadoutBuildItem& SelectedSlot() const;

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
	engine::Ref<UiSkinSelectionList> PaletteGrid; // choices in the close-up
	engine::Ref<engine::Label> SkinName;
	engine::Ref<engine::Label> ItemType;
	engine::Ref<engine::Label> ItemName;
	engine::Ref<engine::UiRect> ConfigPanel; // these slide out for the close-up
	engine::Ref<engine::UiRect> InfoPanel;
	engine::Ref<engine::UiRect> TabsPanel;

	CustomScreen _screen = CustomScreen::Main;
	engine::Ref<UiLoadoutBuildConfig> m_BuildConfig; // owns the build
	float _configStartPos = 0.0f;
	float m_InfoStartPos = 0.0f;
	float _tabsStartPos = 0.0f;
	std::array<engine::Tween, 3> m_Slides;
	int _currentSelection = 0;
	Look m_Shown;
	bool _isClosing = false;
	std::array<SpriteLoader::RequestHolder, 3> m_RequestHolders; // for the images of the skins
};
