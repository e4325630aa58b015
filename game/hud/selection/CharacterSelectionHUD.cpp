#include "game/hud/selection/CharacterSelectionHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/scene/ScreenResolutionUtils.h"
#include "game/defs/characters/UserInfoHolder.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/hud/selection/MapBGLoaderHUD.h"
#include "game/hud/selection/PlayerCharacterHUD.h"
#include "game/hud/selection/PlayerCharacterInfoHUD.h"
#include "game/hud/selection/PreviewInfoHUD.h"
#include "game/hud/selection/SelectionRound.h"
#include "game/hud/selection/TeamPlayerCards.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/menus/loadouts/turntable/MenuModels.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/server/builds/ClientInventory.h"

using engine::UiManager;
using CameraType = CameraProfileManagerBase::CameraType;

namespace
{

const engine::Registration<CharacterSelectionHUD> CHARACTER_SELECTION_HUD_REGISTRATION("CharacterSelectionHUD");
const engine::Registration<CharacterSelectionSecondScreenHUD>
    CHARACTER_SELECTION_SECOND_SCREEN_HUD_REGISTRATION("CharacterSelectionSecondScreenHUD");
const engine::Registration<CharacterSelectionCameraHUD>
    CHARACTER_SELECTION_CAMERA_HUD_REGISTRATION("CharacterSelectionCameraHUD");

constexpr float BACKGROUND_ALPHA = 0.25f;

void ShowWorldBy(CameraType inType)
{
	CameraProfileManagerBase* cameras = CameraProfileManagerBase::Instance();
	if (cameras != nullptr && CameraProfileManagerBase::PlayerCamera() == nullptr)
	{
		cameras->ActivateCamera(inType);
	}
}

// Returns the loadout that the player has stored for a character, or one with only the character.
LoadoutData GetLoadoutData(const std::string& inCharacter)
{
	LoadoutBuildData build;
	build.Character = inCharacter;
	if (const LoadoutBuildData* stored = PfPlayerData::LoadoutBuilds.Find(inCharacter))
	{
		build = *stored;
	}
	LoadoutData loadout;
	PfPlayerData::ConvertBuildDataIntoLoadoutData(build, loadout);
	return loadout;
}

} // namespace

void CharacterSelectionHUD::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("m_TeamSelectionBG", &CharacterSelectionHUD::m_TeamSelectionBG);
	outType.Field("m_ImagesToColor", &CharacterSelectionHUD::m_ImagesToColor);
	outType.Field("m_ObjectsToHideReady", &CharacterSelectionHUD::m_ObjectsToHideReady);
	outType.Field("m_ObjectsToShowReady", &CharacterSelectionHUD::m_ObjectsToShowReady);
	outType.Field("m_PlayerCharacterInfoHUD", &CharacterSelectionHUD::m_PlayerCharacterInfoHUD);
	outType.Field("m_PlayerCharacterHUDs", &CharacterSelectionHUD::m_PlayerCharacterHUDs);
	outType.Field("m_TeamPlayerCharacterHUDs", &CharacterSelectionHUD::m_TeamPlayerCharacterHUDs);
	outType.Field("m_CharacterSelectionSecondScreenHUD", &CharacterSelectionHUD::m_CharacterSelectionSecondScreenHUD);
	outType.Operation("OnSelectButtonClicked", &CharacterSelectionHUD::OnSelectButtonClicked);
	outType.Operation("OnReselectButtonClicked", &CharacterSelectionHUD::OnReselectButtonClicked);
}

void CharacterSelectionHUD::HandleEnabled()
{
	CharacterSelectionHUDBase::HandleEnabled();
	PreviewInfoHUD::InitIndices();
	m_TeamCards.SetCards(m_TeamPlayerCharacterHUDs);
	for (std::size_t i = 0; i < m_PlayerCharacterHUDs.size(); ++i)
	{
		m_PlayerCharacterHUDs[i]->Button()->OnClicked.Add([this, i] { OnBuildButtonClicked(static_cast<int>(i)); });
	}
	// New players have only one build.
	if (PfPlayerData::IsNewPlayer && !m_PlayerCharacterHUDs.empty())
	{
		m_PlayerCharacterHUDs.front()->Holder().Parent()->SetActive(false);
	}
}

void CharacterSelectionHUD::HandleDisabled()
{
	CharacterSelectionHUDBase::HandleDisabled();
	for (const engine::Ref<PlayerCharacterHUD>& card : m_PlayerCharacterHUDs)
	{
		if (card && card->Button() != nullptr)
		{
			card->Button()->OnClicked.Clear();
		}
	}
}

void CharacterSelectionHUD::CHSShowSelectionReceived(MultiplayerDefs::Side inSide,
                                                     const std::vector<PlayerDefs::PlayerCharacter>& inCharacters)
{
	m_Side = inSide;
	m_PlayerCharacters = inCharacters;
	m_TeamCards.Clear();
	PrepareBuilds();
	StartTask(PrepareCharacters());
	ColorScreen();
	InitRoundText();
	InitRoundTimerText();
	UiManager::Show(ElementNamesHUD::SelectCharacter);
	engine::Input::SetCursorLocked(false);
	StartCountdown();
	if (MapBGLoaderHUD* background = MapBGLoaderHUD::Instance())
	{
		background->LoadMapBackground();
	}
}

void CharacterSelectionHUD::ColorScreen()
{
	const engine::Color& color = m_Side == MultiplayerDefs::Side::SideBlue ? ColorDefs::CopBlue : ColorDefs::HeisterRed;
	if (m_TeamSelectionBG)
	{
		m_TeamSelectionBG->SetColor({color.R, color.G, color.B, BACKGROUND_ALPHA});
	}
	for (const engine::Ref<engine::Image>& image : m_ImagesToColor)
	{
		image->SetColor(color);
	}
}

// --- Builds ---

void CharacterSelectionHUD::PrepareBuilds()
{
	if (!m_ClassBuilds.empty())
	{
		return;
	}
	std::vector<LoadoutData> heisters;
	std::vector<LoadoutData> police;
	for (const auto& [name, token] : PfGameData::TokensData)
	{
		if (token->Category == Category::Character)
		{
			(token->Group == Group::Heister ? heisters : police).push_back(GetLoadoutData(name));
		}
	}
	for (const std::vector<LoadoutData>* loadouts : {&heisters, &police})
	{
		for (const LoadoutData& loadout : *loadouts)
		{
			ClientInventory::ParseBuild(loadout, m_ClassBuilds);
		}
	}
	if (m_ClassBuilds.empty())
	{
		ClientInventory::SetFakeBuilds(m_ClassBuilds);
	}
}

const ClassBuild* CharacterSelectionHUD::BuildAt(int inIndex) const
{
	const std::size_t place = SelectionRound::BuildIndex(m_Side, inIndex);
	return place < m_ClassBuilds.size() ? &m_ClassBuilds[place] : nullptr;
}

engine::Task CharacterSelectionHUD::PrepareCharacters()
{
	while (!m_PlayerCharacterInfoHUD->CharacterNameText()->Holder().IsActive())
	{
		co_await engine::NextFrame();
	}
	int first = -1;
	for (std::size_t i = 0; i < m_PlayerCharacterHUDs.size(); ++i)
	{
		const int index = static_cast<int>(i);
		if (const ClassBuild* build = BuildAt(index))
		{
			m_PlayerCharacterHUDs[i]->SetPlayer(*build);
			first = first < 0 && !m_PlayerCharacterHUDs[i]->IsLocked() ? index : first;
		}
	}
	if (first >= 0)
	{
		SelectBuildByIndex(first);
	}
	m_IsReady = true;
}

void CharacterSelectionHUD::OnBuildButtonClicked(int inIndex)
{
	if (inIndex != m_ActualBuild && !m_PlayerCharacterHUDs.at(static_cast<std::size_t>(inIndex))->IsLocked())
	{
		SelectBuildByIndex(inIndex);
	}
}

void CharacterSelectionHUD::SetActiveButtonFrames(int inIndex)
{
	for (std::size_t i = 0; i < m_PlayerCharacterHUDs.size(); ++i)
	{
		m_PlayerCharacterHUDs[i]->FrameImage()->Holder().SetActive(static_cast<int>(i) == inIndex);
	}
}

void CharacterSelectionHUD::SelectBuildByIndex(int inIndex)
{
	m_ActualBuild = inIndex;
	SetActiveButtonFrames(inIndex);
	StartTask(ShowPlayerSelection(inIndex));
}

engine::Task CharacterSelectionHUD::ShowPlayerSelection(int inIndex)
{
	while (!m_PlayerCharacterInfoHUD->CharacterNameText()->Holder().IsActive())
	{
		co_await engine::NextFrame();
	}
	if (const ClassBuild* build = BuildAt(inIndex))
	{
		m_PlayerCharacterInfoHUD->SetPlayer(*build);
	}
}

// --- Selection ---

void CharacterSelectionHUD::CharactersChosen(int inIndex)
{
	const ClassBuild* build = BuildAt(inIndex);
	// A client that lags behind may still be counting down when the server has already chosen for its player.
	if (build == nullptr || CameraProfileManagerBase::IsPlayersView())
	{
		return;
	}
	m_CharacterSelectionSecondScreenHUD->SetPlayer(*build);
	SelectionRound::SetActive(m_ObjectsToHideReady, false);
	SelectionRound::SetActive(m_ObjectsToShowReady, true);
	ShowWorldBy(CameraType::CutScene);
	UiManager::Hide(ElementNamesHUD::SelectCharacter);
	UiManager::Show(ElementNamesHUD::SelectCharacter2);
	UiManager::Show(ElementNamesHUD::MapBackground);
	if (static_cast<std::size_t>(inIndex) < m_PlayerCharacters.size())
	{
		SelectionRound::Speak(m_PlayerCharacters[static_cast<std::size_t>(inIndex)]);
	}
	SelectionRound::SendRequest(inIndex);
}

void CharacterSelectionHUD::OnReselectButtonClicked()
{
	if (CameraProfileManagerBase::IsPlayersView())
	{
		return;
	}
	SelectionRound::SetActive(m_ObjectsToHideReady, true);
	SelectionRound::SetActive(m_ObjectsToShowReady, false);
	ShowWorldBy(CameraType::Environment);
	UiManager::Hide(ElementNamesHUD::SelectCharacter2);
	UiManager::Show(ElementNamesHUD::SelectCharacter);
}

void CharacterSelectionHUD::CHSChosenBuildReceived(const ChosenBuildToken& inToken)
{
	m_TeamCards.Show(*this, inToken);
}

// --- Second screen ---

void CharacterSelectionSecondScreenHUD::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("m_PlayerInfoHUD", &CharacterSelectionSecondScreenHUD::m_PlayerInfoHUD);
	outType.Field("m_TeamPlayerInfoHUDs", &CharacterSelectionSecondScreenHUD::m_TeamPlayerInfoHUDs);
}

void CharacterSelectionSecondScreenHUD::HandleEnabled()
{
	CharacterSelectionHUDBase::HandleEnabled();
	m_TeamCards.SetCards(m_TeamPlayerInfoHUDs);
}

void CharacterSelectionSecondScreenHUD::CHSShowSelectionReceived(MultiplayerDefs::Side,
                                                                 const std::vector<PlayerDefs::PlayerCharacter>&)
{
	m_TeamCards.Clear();
	InitRoundText();
	InitRoundTimerText();
	StartCountdown();
}

void CharacterSelectionSecondScreenHUD::CHSChosenBuildReceived(const ChosenBuildToken& inToken)
{
	m_TeamCards.Show(*this, inToken);
}

void CharacterSelectionSecondScreenHUD::SetPlayer(const ClassBuild& inBuild)
{
	// The models of the teammates are loaded after the player's own.
	if (MenuModels* models = MenuModels::Instance())
	{
		models->SetIsPlayerLoaded(false);
	}
	StartTask(ShowChosenBuild(inBuild));
}

engine::Task CharacterSelectionSecondScreenHUD::ShowChosenBuild(ClassBuild inBuild)
{
	while (!m_PlayerInfoHUD->Holder().IsActive())
	{
		co_await engine::NextFrame();
	}
	m_PlayerInfoHUD->SetIsPlayer();
	m_PlayerInfoHUD->SetTeamPlayer(UserInfoHolder::CurrentClientPlayFabId, UserInfoHolder::UserName,
	                               PfPlayerData::PlayerIconIndex, true, inBuild);
}

// --- Camera for the character ---

void CharacterSelectionCameraHUD::HandleCreated()
{
	auto* camera = GetComponent<engine::Camera>();
	if (ScreenResolutionUtils::IsSuperWide())
	{
		camera->SetViewport({0.0915f, 0.16f, 0.4f, 0.622f});
	}
	else if (ScreenResolutionUtils::IsWide())
	{
		camera->SetViewport({0.0f, 0.12f, 0.4895f, 0.645f});
	}
}
