#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/core/Template.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Image;
class Sprite;
} // namespace engine

class UiItemInfo;
class UiLoadoutBuildConfig;
class UiLoadoutCustomization;
class UiToggle;

// The build of one character, on two tabs: equipment and customization.
class UiLoadoutBuildManager final : public engine::Component
{
public:
	void OnStart(const std::string& inCharacterId);
	void TabSelected(int inTabId);
	void ShowItemInfo();
	void CloseItemInfo();
	// Makes the tabs clickable once they have appeared.
	void OnInitTransitionEnded();
	void CloseButton() { TryClose(); }
	// Returns false if it only closed a page within the screen.
	bool TryClose();
	void ForceHide3DElements();

	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void SetTabIcon(bool inIsHeister, bool inIsAvailable);
	engine::Task LoadBuildConfig(std::string inCharacterId, bool inIsAvailable);
	engine::Task LoadCustomization();
	void SaveSoon();
	engine::Task SaveAfterChanges();

	engine::Ref<UiLoadoutBuildConfig> BuildConfig;
	engine::Ref<UiLoadoutCustomization> Customization;
	engine::Ref<engine::SceneObject> BuildConfigScreen;
	engine::Ref<engine::SceneObject> CustomizationScreen;
	engine::Ref<UiItemInfo> ItemInfo;
	engine::Ref<engine::SceneObject> UnavailableBanner;
	std::vector<engine::Ref<UiToggle>> Tabs;
	std::vector<engine::Ref<engine::Image>> BuildTabImages;
	std::vector<std::shared_ptr<engine::Sprite>> BuildTabSprites; // 0: heister, 1: police
	engine::Ref<engine::Image> CustomTabImage;

	int _selectedTab = 0;
	engine::TaskHandle m_Saving;
	bool _charAvailable = false;
};

// Character selection of the loadouts: lists the characters of both sides and opens the build of the chosen one. On the
// object of the MainMenuManager.
class NewLoadoutsManager final : public engine::Component
{
public:
	void LoadLoadout();
	void LoadCharacters();
	void ClearCharacters();
	void OnExitLoadouts() { ClearCharacters(); }
	void OnCharacterSelected(const std::string& inCharacterId);
	void CloseBuildManager();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task OpenBuildScreen(std::string inCharacterId);

	engine::Ref<engine::SceneObject> HeisterContainer;
	engine::Ref<engine::SceneObject> CopContainer;
	engine::Template CharacterTemplate;
	engine::Ref<UiLoadoutBuildManager> BuildManager;
};
