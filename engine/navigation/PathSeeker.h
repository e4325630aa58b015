#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/navigation/PathSearch.h"

#include <array>

namespace engine
{

class NavigationPath;

// Requests paths asynchronously, one at a time. The result arrives in a later frame, never within StartPath.
class PathSeeker final : public Component
{
public:
	using Answer = Callback<void(const std::shared_ptr<NavigationPath>&)>;

	// Raised after the callback of the request.
	Event<const std::shared_ptr<NavigationPath>&> OnPathCompleted;

	// Returns false if another request is pending or the component is disabled. Without a navigation mesh, the path
	// comes back with an error.
	bool StartPath(std::shared_ptr<NavigationPath> inPath, Answer inAnswer = {});
	bool IsDone() const { return m_Path == nullptr; }
	// Cancels the pending request. Its callback is not called.
	void Abort() { m_Path = nullptr; }

	void SetTraversableTags(std::uint32_t inTags) { m_Rules.TraversableTags = inTags; }
	void SetTagPenalties(const std::array<int, 32>& inPenalties) { m_Rules.TagPenalties = inPenalties; }

	void HandleDisabled() override { Abort(); }

	// Processes the pending request. Called by Navigation. Returns the number of polygons visited.
	int Search();

private:
	PathRules m_Rules;
	std::shared_ptr<NavigationPath> m_Path;
	Answer m_Answer;
};

} // namespace engine
