#include "game/hud/selection/TeamCards.h"

#include "engine/core/Component.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"

#include <algorithm>

namespace
{

// PlayerIndex of a player who has left.
constexpr int NO_PLAYER = 255;

bool IsSeen(const engine::Ref<ITeamPlayerHUD>& inCard)
{
	const auto* component = dynamic_cast<const engine::Component*>(inCard.Get());
	return component != nullptr && component->Holder().IsActive();
}

template <class Test>
ITeamPlayerHUD* FindCard(const std::vector<engine::Ref<ITeamPlayerHUD>>& inCards, const Test& inTest)
{
	const auto found = std::find_if(inCards.begin(), inCards.end(),
	                                [&inTest](const auto& inCard) { return inCard && inTest(*inCard); });
	return found != inCards.end() ? found->Get() : nullptr;
}

} // namespace

ITeamPlayerHUD* TeamCards::State::CardOf(const std::string& inPlayFabID) const
{
	return FindCard(Cards, [&inPlayFabID](const ITeamPlayerHUD& inCard) { return inCard.PlayFabID() == inPlayFabID; });
}

ITeamPlayerHUD* TeamCards::State::EmptyCard() const
{
	return FindCard(Cards, [](const ITeamPlayerHUD& inCard) { return inCard.IsEmpty(); });
}

void TeamCards::Clear()
{
	for (auto& [player, order] : m_State->Orders)
	{
		++order; // cancels updates that still wait for the screen or for a card
	}
	for (const engine::Ref<ITeamPlayerHUD>& card : m_State->Cards)
	{
		if (card)
		{
			card->Reset();
		}
	}
}

void TeamCards::Show(engine::Component& outHost, const ChosenBuildToken& inToken)
{
	outHost.StartTask(ShowChosenBuild(m_State, std::make_shared<ChosenBuildToken>(inToken)));
}

engine::Task TeamCards::ShowChosenBuild(std::shared_ptr<State> ioState, std::shared_ptr<const ChosenBuildToken> inToken)
{
	const int order = ++ioState->Orders[inToken->PlayFabID];
	if (ioState->Cards.empty())
	{
		co_return;
	}
	while (!IsSeen(ioState->Cards.front()))
	{
		co_await engine::NextFrame();
	}
	while (ioState->Orders[inToken->PlayFabID] == order)
	{
		ITeamPlayerHUD* card = ioState->CardOf(inToken->PlayFabID);
		if (inToken->PlayerIndex == NO_PLAYER || inToken->PlayerIndex < 0)
		{
			if (card != nullptr)
			{
				card->Reset();
			}
			co_return;
		}
		if (card == nullptr)
		{
			card = ioState->EmptyCard();
		}
		if (card != nullptr)
		{
			card->SetTeamPlayer(inToken->PlayFabID, inToken->Name, inToken->PlayerIconId, inToken->IsReady,
			                    inToken->ClassBuild);
			co_return;
		}
		co_await engine::NextFrame();
	}
}
