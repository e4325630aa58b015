#pragma once

#include "engine/core/Resources.h"

#include <vector>

namespace engine
{

// Resources that are not part of the game's data but come in one file. tools/make-bundle writes them: a line
// "HeistBundle 1", then for each file a line with its length and path, and its bytes.
class AssetBundle
{
public:
	// None, and one logged error, when the file is missing or damaged.
	static std::shared_ptr<AssetBundle> Open(const std::string& inFile);

	// The resource of that name and type, or none. What is loaded stays when the bundle goes.
	template <class T>
	std::shared_ptr<T> Load(const std::string& inName) const
	{
		return Resources::Load<T>(m_Root + inName);
	}
	// The first one of that type.
	template <class T>
	std::shared_ptr<T> LoadFirst() const
	{
		std::shared_ptr<T> found;
		for (std::size_t i = 0; i < m_Names.size() && found == nullptr; ++i)
		{
			found = Load<T>(m_Names[i]);
		}
		return found;
	}
	bool Holds(const std::string& inName) const;

private:
	void Unpack(std::istream& inStream, const std::string& inFolder);

	std::string m_Root; // stands before the paths of its resources
	std::vector<std::string> m_Names;
};

} // namespace engine
