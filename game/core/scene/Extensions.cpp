/*
 * Searches the scene hierarchy by name and attaches objects to new parents. The searches in
 * `Extensions` share one recursive walk, `VisitMatches`, which asks a `NameTest` about each object
 * and passes matches to a visitor; the visitor's result decides whether the walk goes on.
 * `FindDeepChild` has its own recursion, because it compares exact names and looks at direct
 * children first.
 */
#include "game/core/scene/Extensions.h"

#include "game/core/text/TextValues.h"

#include <algorithm>

using engine::SceneObject;

namespace
{

struct NameTest
{
	// Lowers the wanted name once here, so that `Passes` only has to lower the object's name. Both
	// sides must be treated alike, or a search for "Door" that ignores case would miss "door".
	NameTest(std::string_view inName, bool inIsPartial, bool inIsCaseSensitive)
	    : Name(inIsCaseSensitive ? std::string(inName) : DataParsing::ToLower(inName)), IsPartial(inIsPartial),
	      IsCaseSensitive(inIsCaseSensitive)
	{
	}

	bool Passes(const SceneObject& inObject) const
	{
		const std::string name = IsCaseSensitive ? inObject.Name() : DataParsing::ToLower(inObject.Name());
		return IsPartial ? name.find(Name) != std::string::npos : name == Name;
	}

	std::string Name;
	bool IsPartial;
	bool IsCaseSensitive;
};

// Calls the visitor for each match until it returns true.
template <class Visit>
bool VisitMatches(SceneObject& inObject, const NameTest& inTest, Visit inVisit)
{
	// The object is tested before its children, so a parent comes before its descendants in the
	// results. A true result passes up through `any_of` and ends the whole walk, not just this
	// branch.
	if (inTest.Passes(inObject) && inVisit(inObject))
	{
		return true;
	}
	return std::any_of(inObject.Children().begin(), inObject.Children().end(),
	                   [&](SceneObject* inChild) { return VisitMatches(*inChild, inTest, inVisit); });
}

} // namespace

SceneObject* Extensions::GetSceneObjectInChildren(SceneObject& inObject, std::string_view inName, bool inIsPartial,
                                                  bool inIsCaseSensitive)
{
	SceneObject* found = nullptr;
	VisitMatches(inObject, NameTest(inName, inIsPartial, inIsCaseSensitive), [&found](SceneObject& inMatch) {
		found = &inMatch;
		return true;
	});
	return found;
}

std::vector<SceneObject*> Extensions::GetSceneObjectsInChildren(SceneObject& inObject, std::string_view inName,
                                                                bool inIsPartial, bool inIsCaseSensitive)
{
	std::vector<SceneObject*> found;
	GetSceneObjectsInChildren(inObject, inName, inIsPartial, inIsCaseSensitive, found);
	return found;
}

// Appends to the result without clearing it, so a caller can gather the matches of several
// searches in one vector.
void Extensions::GetSceneObjectsInChildren(SceneObject& inObject, std::string_view inName, bool inIsPartial,
                                           bool inIsCaseSensitive, std::vector<SceneObject*>& outResult)
{
	VisitMatches(inObject, NameTest(inName, inIsPartial, inIsCaseSensitive), [&outResult](SceneObject& inMatch) {
		outResult.push_back(&inMatch);
		// Keeps the walk going, so that matches below this one are found too.
		return false;
	});
}

void Extensions::SetLayer(SceneObject& outObject, int inLayer, bool inIsRecursive)
{
	inIsRecursive ? outObject.SetLayerRecursively(inLayer) : outObject.SetLayer(inLayer);
}

std::string Extensions::GetPath(const SceneObject& inTransform)
{
	// The recursion reaches the root first: "Door" below the root "Level" gives "/Level" and then
	// "/Level/Door".
	return (inTransform.Parent() != nullptr ? GetPath(*inTransform.Parent()) : std::string()) + "/" +
	       inTransform.Name();
}

void Extensions::LinkAndResetTransform(SceneObject& outTransform, SceneObject* inNewParent)
{
	outTransform.SetParent(inNewParent, engine::KeepPose::Reset);
}

void Extensions::LinkAndResetPositionAndRotation(SceneObject& outTransform, SceneObject* inNewParent)
{
	outTransform.SetParent(inNewParent, engine::KeepPose::World);
	// Attaching with the world pose kept the old place, so position and rotation are cleared
	// afterwards; scale is left alone.
	outTransform.SetLocalPosition({});
	outTransform.SetLocalRotation({});
}

SceneObject* TransformUtilities::FindDeepChild(const SceneObject& inParent, std::string_view inName)
{
	for (SceneObject* child : inParent.Children())
	{
		if (child->Name() == inName)
		{
			return child;
		}
	}
	// Starts only when no direct child matches. It finishes one child's branch before the next, so
	// with children A and B, a match at A/C/X is returned before one at B/X.
	for (const SceneObject* child : inParent.Children())
	{
		if (SceneObject* found = FindDeepChild(*child, inName))
		{
			return found;
		}
	}
	return nullptr;
}
