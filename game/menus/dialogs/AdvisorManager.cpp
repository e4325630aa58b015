/*
 * Opens an onboarding dialog from a list holding an ID, a title key and page keys, and records
 * when it was read. ShowAdvisor keeps the ID in advisorName while the dialog is open. Closing it
 * runs the caller's callback, then OnCompleted, which saves the ID and clears it.
 */
#include "game/menus/dialogs/AdvisorManager.h"

#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/Metrics.h"
#include "game/core/messages/DataConnector.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/dialogs/UiDialog.h"

#include <optional>
#include <utility>

using TextLocalization::TextBase;

bool AdvisorManager::ShowAdvisor(const std::vector<std::string>& inAdvisor, std::function<void()> inOnClose)
{
	const std::string& id = inAdvisor.at(0);
	const int* state = PfPlayerData::AdvisorCompletion.Find(id);
	// An ID without an entry in AdvisorCompletion is refused, just like one that was already read.
	if (PfPlayerData::AdvisorCompleted || state == nullptr || *state > 0 || !advisorName.empty())
	{
		return false;
	}
	advisorName = id;
	if (id == GlobalStrings::AdvisorWelcomeReward[0])
	{
		// Show a balance of 0, because the first money comes out of the safe that follows.
		DataConnector::UpdateData<std::int64_t>(Messages::Cash, 0);
		DataConnector::UpdateData<std::int64_t>(Messages::Gold, 0);
	}
	std::vector<std::string> pages;
	for (std::size_t i = 2; i < inAdvisor.size(); ++i)
	{
		// Some lists have more keys than there are texts.
		if (std::optional<std::string> page = TextBase::GetRaw(inAdvisor[i]))
		{
			pages.push_back(*std::move(page));
		}
	}
	UiDialogManager::ShowPopup(PrefabName, TextBase::GetRaw(inAdvisor.at(1)).value_or(""), pages, {}, [inOnClose] {
		if (inOnClose)
		{
			inOnClose();
		}
		// Runs after inOnClose, so a ShowAdvisor call made inside that callback still finds
		// advisorName set and returns false.
		OnCompleted();
	});
	Metrics::AdvisorPopup(id, "open");
	return true;
}

void AdvisorManager::OnCompleted()
{
	PfPlayerData::CompleteAdvisor(advisorName);
	Metrics::AdvisorPopup(advisorName, "close");
	advisorName.clear();
}
