"""What typegen knows about a room's types: read by reader.py, written by writer.py."""

from dataclasses import dataclass, field


@dataclass
class Parameter:
    type: str          # as C++ spells it, in full
    has_default: bool


@dataclass
class Method:
    name: str          # in the table
    call: str          # in C++
    result: str
    parameters: list[Parameter]
    is_static: bool = False
    is_extension: bool = False
    has_token: bool = False  # takes a CancellationToken last: scripts never cancel


@dataclass
class Field:
    name: str
    member: str = ""   # of a field
    getter: Method | None = None  # of a property
    setter: Method | None = None
    is_static: bool = False
    is_constant: bool = False     # a static number that may have no address
    is_saved: bool = True


@dataclass
class Class:
    cpp: str           # "zarn::Moxa::Battle::PlayerObj"
    name: str          # "Moxa.Battle.PlayerObj"
    header: str        # relative to the source folder
    is_enum: bool = False
    is_copyable: bool = True
    bases: list[str] = field(default_factory=list)
    fields: list[Field] = field(default_factory=list)
    methods: list[Method] = field(default_factory=list)
    constructors: list[Method] = field(default_factory=list)
    enumerators: list[tuple[str, str]] = field(default_factory=list)  # name in the table, name in C++
    unreadable: list[str] = field(default_factory=list)
    needs: set[str] = field(default_factory=set)  # further headers that its members' types need
