#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/navigation/PathSearch.h"

#include <array>

namespace engine
{

class NavigationPath;

// Asks for paths, one at a time. The answer comes in a later frame, never inside the call.
class PathSeeker final : public Component
{
public:
	using Answer = Callback<void(const std::shared_ptr<NavigationPath>&)>;

	// After the answer has been given to whoever asked.
	Event<const std::shared_ptr<NavigationPath>&> OnPathCompleted;

	// False while it waits for another path, or when it is switched off. Without any mesh the answer is an error.
	bool StartPath(std::shared_ptr<NavigationPath> inPath, Answer inAnswer = {});
	bool IsDone() const { return m_Path == nullptr; }
	// Nobody hears of the path that it waits for.
	void Abort() { m_Path = nullptr; }

	void SetTraversableTags(std::uint32_t inTags) { m_Rules.TraversableTags = inTags; }
	void SetTagPenalties(const std::array<int, 32>& inPenalties) { m_Rules.TagPenalties = inPenalties; }

	void HandleDisabled() override { Abort(); }

	// For the navigation alone. Gives back how much work it was.
	int Search();

private:
	PathRules m_Rules;
	std::shared_ptr<NavigationPath> m_Path;
	Answer m_Answer;
};

} // namespace engine
