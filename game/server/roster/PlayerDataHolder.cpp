#include "game/server/roster/PlayerDataHolder.h"

ClassBuild* PlayerDataHolder::ActualBuild()
{
	return const_cast<ClassBuild*>(std::as_const(*this).ActualBuild());
}

const ClassBuild* PlayerDataHolder::ActualBuild() const
{
	const auto index = static_cast<std::size_t>(ActualBuildIndex);
	return index < ClassBuilds.size() ? &ClassBuilds[index] : nullptr;
}
