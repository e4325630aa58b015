// The metadata of each state and command for the network layer.

#include "game/net/schema/CharacterStates.h"
#include "game/net/schema/LobbyStates.h"
#include "game/net/schema/MoveCommand.h"
#include "game/net/schema/ProjectileStates.h"
#include "game/net/schema/TypeRow.h"
#include "game/net/schema/WorldStates.h"

using engine::FloatCompression;
using engine::NetType;
using engine::Property;
using engine::Receivers;
using engine::TextEncoding;

// clang-format off
#define TYPE(Role, Id, Order, Name, Class, Parent, Key) \
	const NetType& Class::Meta() \
	{ \
		static const NetType META(schema::RowOf<Class>(NetType::Kind::Role, Id, #Name, Key).Extends(schema::MetaOf<Parent>())
// Closes the expression that TYPE leaves open. The rows between them chain onto one TypeRow, whose
// description initializes the static META on the first call of Meta. The parent's Meta runs during
// that call, through MetaOf.
#define END .Take()); return META; }
#define FIELD(Index, Kind, Name, ...) .Add(Index, __VA_ARGS__)
#define READ_ONLY_FIELD(Index, Kind, Name, ...) .Add(Index, __VA_ARGS__)
#define TRANSFORM_FIELD(Index, Name, ...) .Add(Index, __VA_ARGS__)
#define SPAWN_PLACE(Position, Rotation) .Spawns(Position, Rotation)
#define NESTED(Index, Name, Class) .Nest(Index, #Name, &Class::Meta())
// Uses Length + 1 object numbers, one for the array and one for each element: with Index 3 and
// Length 4, the next nested object is 8.
#define NESTED_ARRAY(Index, Name, Class, Length) .NestArray(Index, #Name, Class::Meta(), Length)
#include "game/net/schema/table/Words.inc"
#include "game/net/schema/table/States.inc"
#include "game/net/schema/table/ClearWords.inc"
