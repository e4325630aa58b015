#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"

#include <memory>
#include <vector>

namespace engine
{
class Image;
class Label;
class Slider;
class Sprite;
} // namespace engine

class Json;
class LocalizedText;
struct UserDataResult;

namespace NewMenus::MenuSettings
{
class SettingsCopyButton;
}

// The player's ID, their ranks of this season, and the side on which they win more.
class PlayerProfileOverview final : public engine::Component
{
public:
	void CopyClicked();
	void SetMostSuccesfulSide(float inCopWins, float inHeisterWins);

	void HandleStarted() override;
	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task SetUpOverview();

	engine::Ref<NewMenus::MenuSettings::SettingsCopyButton> m_CopyButton;
	engine::Ref<engine::Label> m_PlayerIDText;
	engine::Ref<engine::Image> m_CurrentSeasonImage;
	engine::Ref<engine::Image> m_SeasonHighImage;
	engine::Ref<engine::Label> m_MostSuccessfulSideText;
	engine::Ref<engine::Label> m_AsSideText;
	engine::Ref<LocalizedText> m_AsSideLocalizedText;
	engine::Ref<engine::Slider> m_Slider;
	engine::Ref<engine::Slider> m_IconSlider;                 // clamped to 0.1 to 0.9
	std::vector<std::shared_ptr<engine::Sprite>> m_RankIcons; // indexed by rank category
};

// The most important statistics.
class PlayerProfileOverviewStats final : public engine::Component
{
public:
	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Fills the labels from the backend's document alone, that of the earned safes with the number of kills.
	engine::Task LoadDataFromPlayFab();

private:
	engine::Task SetUpOverview();
	void ProcessResult(const UserDataResult& inResult);
	static bool CheckFields(const Json& inDocument);

	engine::Ref<engine::Label> m_Victories;
	engine::Ref<engine::Label> m_Defeats;
	engine::Ref<engine::Label> m_EarnedSafes;
	engine::Ref<engine::Label> m_MatchesPlayed;
	engine::Ref<engine::Label> m_MatchesUnfinished;
	engine::Ref<engine::Label> m_TimePlayed;
};
