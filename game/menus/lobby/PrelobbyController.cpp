#include "game/menus/lobby/PrelobbyController.h"

#include "engine/core/Fields.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/NamedButton.h"
#include "game/backend/party/PrelobbyUser.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/messages/Messenger.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/dialogs/AdvisorManager.h"
#include "game/menus/format/MenuColors.h"
#include "game/menus/format/MenuTexts.h"

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiPrelobbyPlayerBox> UI_PRELOBBY_PLAYER_BOX("UiPrelobbyPlayerBox");
const engine::Registration<PrelobbyController> PRELOBBY_CONTROLLER("PrelobbyController");

constexpr int ELITE = 4;
constexpr engine::Color ID_WANTED{0.0f, 0.5f, 0.68f, 0.5f};
constexpr engine::Color ID_COPIED{0.77f, 1.0f, 0.6f, 0.5f};

template <class Part>
void Show(const engine::Ref<Part>& inPart, bool inIsShown)
{
	if constexpr (std::is_same_v<Part, engine::SceneObject>)
	{
		inPart->SetActive(inIsShown);
	}
	else
	{
		inPart->Holder().SetActive(inIsShown);
	}
}

} // namespace

// --- A slot ---

void UiPrelobbyPlayerBox::Describe(engine::TypeDescription& outType)
{
	outType.Field("Icon", &UiPrelobbyPlayerBox::Icon);
	outType.Field("Name", &UiPrelobbyPlayerBox::Name);
	outType.Field("King", &UiPrelobbyPlayerBox::King);
	outType.Field("Other", &UiPrelobbyPlayerBox::Other);
	outType.Field("Nobody", &UiPrelobbyPlayerBox::Nobody);
	outType.Field("Close", &UiPrelobbyPlayerBox::Close);
	outType.Field("Rank", &UiPrelobbyPlayerBox::Rank);
	outType.Operation("RemoveButtonPressed", &UiPrelobbyPlayerBox::RemoveButtonPressed);
}

void UiPrelobbyPlayerBox::SetBox(bool inIsOwner, bool inIsKing, int inIconIndex, const std::string& inNamePlayer,
                                 int inRankId, int inElitePos)
{
	Show(Icon, true);
	Show(Name, true);
	Show(King, inIsKing);
	Show(Other, !inIsKing);
	Show(Close, inIsOwner && !inIsKing);
	Show(Nobody, false);
	// On another object, because the box may be hidden before its icon is loaded.
	AssetBundlesManager::Instance().StartTask(
	    SpriteLoader::LoadPlayerIconSprite(Icon, m_RequestHolder, inIconIndex, AssetBundlePriority::PlayerFPV));
	Name->SetText(inNamePlayer);
	_namePlayer = inNamePlayer;
	Show(Rank, true);
	const auto rank = static_cast<std::size_t>(inRankId);
	const int category = rank < PfGameData::RankPoints.size() ? PfGameData::RankPoints[rank].RankCat : 0;
	Rank->SetText(category == ELITE ? GetText(GlobalStrings::StrRankElite, std::to_string(inElitePos))
	                                : NewMenus::Utils::StrGetRankName(inRankId));
	Rank->SetColor(NewMenus::Utils::StrGetRankTextColor(category));
}

void UiPrelobbyPlayerBox::SetNull()
{
	Show(Icon, false);
	Show(Name, false);
	Show(Rank, false);
	Show(King, false);
	Show(Other, false);
	Show(Close, false);
	Show(Nobody, true);
}

void UiPrelobbyPlayerBox::StartSeaching()
{
	Show(Close, false);
}

void UiPrelobbyPlayerBox::RemoveButtonPressed()
{
	Messenger<std::string>::Broadcast(Messages::PrelobbyRemovePlayer, _namePlayer);
}

// --- The screen ---

void PrelobbyController::Describe(engine::TypeDescription& outType)
{
	outType.Field("PlayerGrid", &PrelobbyController::PlayerGrid);
	outType.Field("PlayerBoxTemplate", &PrelobbyController::PlayerBoxTemplate);
	outType.Field("WinStreak", &PrelobbyController::WinStreak);
	outType.Field("LobbyId", &PrelobbyController::LobbyId);
	outType.Field("LobbyIdMessage", &PrelobbyController::LobbyIdMessage);
	outType.Field("LobbyButtonText", &PrelobbyController::LobbyButtonText);
	outType.Field("LobbyButtonBackground", &PrelobbyController::LobbyButtonBackground);
	outType.Field("LobbyIdImage", &PrelobbyController::LobbyIdImage);
	outType.Field("LobbyButtonSprites", &PrelobbyController::LobbyButtonSprites);
	outType.Field("BattleButton", &PrelobbyController::BattleButton);
	outType.Field("LobbyIdLoading", &PrelobbyController::LobbyIdLoading);
	outType.Field("SearchingObject", &PrelobbyController::SearchingObject);
	outType.Field("CloseIcon", &PrelobbyController::CloseIcon);
	outType.Field("WaitingForHost", &PrelobbyController::WaitingForHost);
	outType.Field("AssignLobby", &PrelobbyController::AssignLobby);
	outType.Field("UiButton", &PrelobbyController::UiButton);
}

void PrelobbyController::HandleCreated()
{
	CreateBoxes();
	Show(CloseIcon, true);
	CloseIcon->GetComponent<engine::Button>()->OnClicked.Add([this] { OnClosePressed(); });
}

void PrelobbyController::HandleEnabled()
{
	engine::Window::SetKeepsAwake(true);
}

void PrelobbyController::HandleDisabled()
{
	engine::Window::SetKeepsAwake(false);
	LobbyIdIsAssigned = false;
}

void PrelobbyController::CreateBoxes()
{
	while (_playerBoxes.size() < NumPlayerBoxes)
	{
		_playerBoxes.emplace_back(PlayerBoxTemplate.Instantiate(PlayerGrid.Get())->GetComponent<UiPrelobbyPlayerBox>());
	}
}

void PrelobbyController::SetData(bool inIsOwner, const std::string& inPrelobbyName, bool inIsCasual)
{
	CreateBoxes();
	_isOwner = inIsOwner;
	_prelobbyName = inPrelobbyName;
	SetGenericData(inIsCasual);
	AdvisorManager::ShowAdvisor(GlobalStrings::AdvisorRanked);
	SetLobbyId(inPrelobbyName);
}

void PrelobbyController::SetGenericData(bool inIsCasual)
{
	Show(CloseIcon, true);
	LobbyId->Holder().Parent()->SetActive(!_isOwner);
	Show(AssignLobby, _isOwner);
	FillPlayers(_isOwner, {});
	if (_isOwner)
	{
		_playerBoxes[0]->SetBox(true, true, PfPlayerData::PlayerIconIndex,
		                        PfPlayerData::AccountInfo.TitleInfo.DisplayName, PfPlayerData::RankPoints.CurrentRankId,
		                        PfPlayerData::ElitePosition);
	}
	Show(WinStreak, !inIsCasual && PfPlayerData::IsInWinStreak);
}

void PrelobbyController::FillPlayers(bool inIsOwner, const std::vector<PrelobbyUser>& inPlayersList)
{
	for (std::size_t i = 0; i < _playerBoxes.size(); ++i)
	{
		if (i < inPlayersList.size())
		{
			const PrelobbyUser& user = inPlayersList[i];
			_playerBoxes[i]->SetBox(inIsOwner, i == 0, user.IconId, user.Name, user.RankdId, user.ElitePos);
		}
		else
		{
			_playerBoxes[i]->SetNull();
		}
	}
	Show(BattleButton, inIsOwner);
	Show(WaitingForHost, !inIsOwner);
	Show(SearchingObject, false);
}

void PrelobbyController::SetLobbyId(const std::string& inPrelobbyName)
{
	Show(LobbyButtonText, true);
	Show(LobbyIdImage, true);
	Show(LobbyIdLoading, false);
	LobbyIdIsAssigned = !inPrelobbyName.empty();
	if (LobbyIdIsAssigned)
	{
		_prelobbyName = inPrelobbyName;
		LobbyButtonText->SetText(GetText(GlobalStrings::StrPrelobbyLobbyId, inPrelobbyName));
		LobbyIdMessage->SetText(GetText(GlobalStrings::StrPwfShare));
		LobbyId->SetText(GetText(GlobalStrings::StrPwfAssigned));
	}
	else
	{
		LobbyIdMessage->SetText(GetText(GlobalStrings::StrPwfAsk));
		LobbyButtonText->SetText(GetText(GlobalStrings::StrPwfAssign));
		LobbyId->SetText({});
		LobbyButtonBackground->SetColor(ID_WANTED);
	}
	LobbyIdImage->SetSprite(LobbyButtonSprites.at(LobbyIdIsAssigned ? 1 : 0));
	UiButton->SetInteractable(true);
	LobbyIdImage->SetNativeSize();
}

void PrelobbyController::StartPwf()
{
	UiButton->SetInteractable(false);
	LobbyId->SetText(GetText(GlobalStrings::StrPwfGetId));
	Show(LobbyIdLoading, true);
	Show(LobbyIdImage, false);
	Show(LobbyButtonText, false);
}

void PrelobbyController::CopyIdToClipboard()
{
	for (const engine::Ref<engine::Label>& text : {LobbyId, LobbyIdMessage})
	{
		text->SetText(GetText(GlobalStrings::StrPwfCopy)); // the leader sees only LobbyIdMessage
	}
	LobbyButtonBackground->SetColor(ID_COPIED);
	engine::Input::SetClipboard(_prelobbyName);
}

void PrelobbyController::SearchingStarted()
{
	LobbyId->Holder().Parent()->SetActive(false);
	Show(AssignLobby, false);
	Show(BattleButton, false);
	Show(WaitingForHost, false);
	Show(CloseIcon, false);
	Show(SearchingObject, true);
	for (const engine::Ref<UiPrelobbyPlayerBox>& box : _playerBoxes)
	{
		box->StartSeaching();
	}
}
