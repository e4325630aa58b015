#pragma once

#include <string>
#include <vector>

// The numbers by which entities are created: `Network::Instantiate(NetTemplates::NetPlayerState, token)`.
namespace NetTemplates
{

#define TEMPLATE(Id, Name) inline constexpr int Name = Id;
#include "game/net/schema/table/Templates.inc"
#undef TEMPLATE

struct Entry
{
	int Id;
	std::string Name;
};
const std::vector<Entry>& All();

// Tells the network layer where they lie: data/templates/Entities. Once a process.
void Register();

} // namespace NetTemplates
