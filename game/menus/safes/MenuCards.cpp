#include "game/menus/safes/MenuCards.h"

#include "engine/animation/Animator.h"
#include "engine/core/Fields.h"
#include "engine/render/ParticleSystem.h"
#include "game/menus/shell/BackToMenu.h"

namespace
{

const engine::Registration<MenuCard> MENU_CARD("MenuCard");
const engine::Registration<MenuCardsHolder> MENU_CARDS_HOLDER("MenuCardsHolder");

} // namespace

// --- One card ---

void MenuCard::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Animator", &MenuCard::m_Animator);
	outType.Field("m_ParticleSystem", &MenuCard::m_ParticleSystem);
	outType.Operation("RotateCard", &MenuCard::RotateCard);
}

void MenuCard::Play(const char* inTrigger)
{
	m_Animator->SetTrigger(inTrigger);
}

void MenuCard::RotateCard()
{
	Play("card_rotate");
	m_ParticleSystem->Play();
	StartTask(RaiseRotated());
}

engine::Task MenuCard::RaiseRotated()
{
	co_await engine::Seconds(2.0);
	OnRotated();
}

// --- All cards ---

void MenuCardsHolder::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_MenuCards", &MenuCardsHolder::m_MenuCards);
	outType.Field("m_Canvas", &MenuCardsHolder::m_Canvas);
	outType.Operation("OnExitClicked", &MenuCardsHolder::OnExitClicked);
}

void MenuCardsHolder::HandleStarted()
{
	for (const engine::Ref<MenuCard>& card : m_MenuCards)
	{
		card->OnRotated.Add(this, &MenuCardsHolder::HandleCardRotated);
	}
}

void MenuCardsHolder::HandleCardRotated()
{
	if (++m_CardsClicked == static_cast<int>(m_MenuCards.size()))
	{
		m_Canvas->SetActive(true);
	}
}

void MenuCardsHolder::ShowCards()
{
	StartTask(ShowCardsInternal());
}

engine::Task MenuCardsHolder::ShowCardsInternal()
{
	co_await engine::Seconds(1.0);
	co_await ScaleCards();
}

engine::Task MenuCardsHolder::ScaleCards()
{
	return PlayInTurn("card_scale", {0, 2, 1, 3}, 0.8);
}

engine::Task MenuCardsHolder::HideCards()
{
	return PlayInTurn("card_to_inventory", {0, 2, 1, 3}, 0.5);
}

engine::Task MenuCardsHolder::PlayInTurn(const char* inTrigger, Order inOrder, double inSecondsBetween)
{
	for (const std::size_t place : inOrder)
	{
		m_MenuCards.at(place)->Play(inTrigger);
		co_await engine::Seconds(inSecondsBetween);
	}
}

engine::Task MenuCardsHolder::RotateCards()
{
	for (const std::size_t place : Order{1, 3, 0, 2})
	{
		m_MenuCards.at(place)->RotateCard();
		co_await engine::Seconds(2.3);
	}
}

void MenuCardsHolder::OnExitClicked()
{
	StartTask(BackToMenu::GoBackToMainMenu());
}
