#include "game/menus/infamy/UiInfamyUnlockScreen.h"

#include "engine/core/Fields.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/backend/title/PfGameData.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/turntable/Menu3DItemsManager.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/shell/MenuAudioManager.h"

namespace
{

const engine::Registration<UiInfamyUnlockScreen> UI_INFAMY_UNLOCK_SCREEN("UiInfamyUnlockScreen");

} // namespace

void UiInfamyUnlockScreen::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Menu3DItemsManager", &UiInfamyUnlockScreen::m_Menu3DItemsManager);
	outType.Field("itemName", &UiInfamyUnlockScreen::itemName);
	outType.Operation("OnEnterFinished", &UiInfamyUnlockScreen::OnEnterFinished);
	outType.Operation("CloseInfamyUnlockPopup", &UiInfamyUnlockScreen::CloseInfamyUnlockPopup);
	outType.Operation("HideModel", &UiInfamyUnlockScreen::HideModel);
}

void UiInfamyUnlockScreen::SetItem(const std::string& inItemId)
{
	constexpr float CHARACTER_SCALE = 1.2f;
	constexpr float SECONDS_TO_COME = 0.7f;
	const TokenDataPtr token = PfGameData::FindToken(inItemId);
	itemName->SetText(NewMenus::Utils::StrItemName(inItemId));
	if (token == nullptr)
	{
		return;
	}
	const bool isCharacter = token->Category == Category::Character;
	m_Menu3DItemsManager->SetPreviewItem(token, nullptr, 0, isCharacter);
	if (isCharacter)
	{
		m_Menu3DItemsManager->ForceLocalScale(CHARACTER_SCALE);
	}
	m_Menu3DItemsManager->ItemPreviewEnter(m_Menu3DItemsManager->m_ItemHide->LocalPosition(),
	                                       m_Menu3DItemsManager->m_ItemShow->LocalPosition(), SECONDS_TO_COME);
	_itemSound = token->ItemGetSound;
	m_IsSpoken = isCharacter;
}

void UiInfamyUnlockScreen::OnEnterFinished()
{
	MenuAudioManager& audio = *MenuAudioManager::Instance();
	m_IsSpoken ? audio.PlaySoundSpeech(_itemSound) : audio.PlaySoundEffect(_itemSound);
}

void UiInfamyUnlockScreen::CloseInfamyUnlockPopup()
{
	if (engine::UiManager::AreClicksDisabled())
	{
		return;
	}
	MainMenuManager::PlayBackSound();
	engine::UiManager::SendGameEvent("OpenMainMenu");
}

// Called whenever the screen closes: the player may also leave it by accepting an invitation to a party.
void UiInfamyUnlockScreen::HideModel()
{
	constexpr float SECONDS_TO_LEAVE = 1.0f;
	m_Menu3DItemsManager->ItemPreviewExit(SECONDS_TO_LEAVE, false, true);
}
