"""Reads headers with libclang and says what stands in them, for the type table."""

import os
import re

import clang.cindex as ci

from model import Class, Field, Method, Parameter

ci.Config.set_library_file('/usr/lib/llvm-16/lib/libclang.so.1')
ci.CursorKind.CONCEPT_DECL = ci.CursorKind(604)  # the Python side doesn't know it yet
Kind = ci.CursorKind
TypeKind = ci.TypeKind
PUBLIC = ci.AccessSpecifier.PUBLIC
VISIBLE = (PUBLIC, ci.AccessSpecifier.INVALID)  # INVALID: not a member of a class

POINTERS = {'Ptr', 'Ref', 'Own', 'shared_ptr'}  # their targets need no definition
CONTAINERS = {'List', 'vector', 'deque', 'list', 'set', 'unordered_set', 'map', 'unordered_map', 'OrderedMap', 'array',
              'optional', 'pair', 'Delegate', 'Event', 'Task', 'BBParameter'}
SHARING = {'Delegate', 'Event', 'Task'}  # containers that can be copied whatever they hold
POLICIES = {'allocator', 'less', 'hash', 'equal_to', 'KeyHash', 'KeyEqual'}
TEXTS = {'basic_string', 'basic_string_view'}
UNCOPYABLE = {'Own', 'unique_ptr', 'atomic', 'mutex', 'recursive_mutex', 'shared_mutex', 'condition_variable',
              'thread', 'jthread', 'once_flag'}


class Unreadable(Exception):
    """A member that scripts and data can't use. The text says why."""


def parse(headers, arguments):
    umbrella = ''.join(f'#include "{header}"\n' for header in headers)
    unit = ci.Index.create().parse(
        'umbrella.cpp', args=['-x', 'c++', '-std=c++20', '-DTYPEGEN', *arguments],
        unsaved_files=[('umbrella.cpp', umbrella)],
        options=ci.TranslationUnit.PARSE_SKIP_FUNCTION_BODIES)
    errors = [str(d) for d in unit.diagnostics if d.severity >= ci.Diagnostic.Error]
    if errors:
        raise SystemExit('\n'.join(errors))
    return unit


def marks(cursor):
    return [child.spelling for child in cursor.get_children() if child.kind == Kind.ANNOTATE_ATTR]


def table_name(cursor):
    """Names that C++ has taken bear an underscore behind them: `register_`."""
    return next((m.removeprefix('named:') for m in marks(cursor) if m.startswith('named:')), cursor.spelling.rstrip('_'))


def is_named(cursor):
    return any(m.startswith('named:') for m in marks(cursor))


def property_set_by(name, properties):
    """SetLevel writes the property Level or level."""
    names = (name[3:], name[3:4].lower() + name[4:]) if name.startswith('Set') else ()
    return next((n for n in names if n in properties), None)


def overrides_property(cursor, name):
    for base in public_bases(cursor):
        declaration = base.type.get_canonical().get_declaration()
        found = [m for m in declaration.get_children() if m.kind == Kind.CXX_METHOD and m.spelling == name]
        if any('property' in marks(m) for m in found) or overrides_property(declaration, name):
            return True
    return False


def scopes(cursor):
    """The cursor and what encloses it, from the outside in."""
    chain = []
    while cursor and cursor.kind != Kind.TRANSLATION_UNIT:
        chain.insert(0, cursor)
        cursor = cursor.semantic_parent
    return chain


def qualified_name(cursor):
    return '::'.join(scope.spelling for scope in scopes(cursor))


def templates_in(type):
    """Class templates that a type of a class template names: libclang leaves out their namespaces there."""
    while type.kind in (TypeKind.LVALUEREFERENCE, TypeKind.RVALUEREFERENCE, TypeKind.POINTER):
        type = type.get_pointee()
    if type.get_declaration().kind == Kind.CLASS_TEMPLATE:
        yield type.get_declaration()
    for i in range(type.get_num_template_arguments()):
        yield from templates_in(type.get_template_argument_type(i))


def pattern_of(declaration):
    """The class template that a specialisation was made from."""
    template = ci.conf.lib.clang_getSpecializedCursorTemplate(declaration)
    return template if template and template.kind == Kind.CLASS_TEMPLATE else None


def public_bases(cursor):
    return [c for c in cursor.get_children() if c.kind == Kind.CXX_BASE_SPECIFIER and c.access_specifier == PUBLIC]


class HeaderReader:
    def __init__(self, headers, arguments):
        folders = [os.path.realpath(a.removeprefix('-I')) + '/' for a in arguments if a.startswith('-I')]
        self.roots = sorted((f for f in folders if not f.startswith('/usr/')), key=len, reverse=True)
        self.headers = set(headers)
        self.unit = parse(headers, arguments)
        self.copyable = {}
        self.paths = {}

    def included(self):
        """Every header of ours that was read."""
        return sorted({i.include.name for i in self.unit.get_includes() if self.path(i.include.name)})

    def path(self, name):
        """As an #include names it; None for headers of the system."""
        if name not in self.paths:
            real = os.path.realpath(name)
            self.paths[name] = next((real.removeprefix(r) for r in self.roots if real.startswith(r)), None)
        return self.paths[name]

    def header_of(self, cursor):
        file = cursor.location.file
        return self.path(file.name) if file else None

    def classes(self):
        return list(self._walk(self.unit.cursor))

    def _walk(self, scope):
        for cursor in scope.get_children():
            if cursor.kind == Kind.NAMESPACE:
                if cursor.spelling not in ('detail', 'std', ''):
                    yield from self._walk(cursor)
                continue
            if cursor.kind not in (Kind.CLASS_DECL, Kind.STRUCT_DECL, Kind.ENUM_DECL):
                continue
            if not cursor.is_definition() or cursor.is_anonymous() or not cursor.spelling:
                continue
            if cursor.access_specifier not in VISIBLE or self.header_of(cursor) not in self.headers:
                continue
            if 'hidden' in marks(cursor) or pattern_of(cursor):
                continue
            if cursor.kind == Kind.ENUM_DECL:
                yield self._enum(cursor)
            else:
                yield ClassReader(self, cursor).read()
                yield from self._walk(cursor)

    def start(self, cursor):
        chain = scopes(cursor)
        names = [table_name(c) for c in chain]
        return Class(cpp=qualified_name(cursor), header=self.header_of(cursor),
                     name='.'.join(names[1:] if names[0] == 'zarn' else names))

    def _enum(self, cursor):
        result = self.start(cursor)
        result.is_enum = True
        result.enumerators = [(table_name(e), e.spelling) for e in cursor.get_children()
                              if e.kind == Kind.ENUM_CONSTANT_DECL and 'hidden' not in marks(e)]
        return result

    def is_copyable(self, type):
        type = type.get_canonical()
        if type.kind == TypeKind.CONSTANTARRAY:
            return self.is_copyable(type.element_type)
        if type.kind != TypeKind.RECORD:
            return True
        if type.spelling not in self.copyable:
            self.copyable[type.spelling] = True  # for types that contain lists of themselves
            self.copyable[type.spelling] = self._is_copyable_class(type)
        return self.copyable[type.spelling]

    def _is_copyable_class(self, type):
        declaration = type.get_declaration()
        if declaration.spelling in UNCOPYABLE:
            return False
        if declaration.spelling in CONTAINERS - SHARING:
            return all(self.is_copyable(type.get_template_argument_type(i))
                       for i in range(type.get_num_template_arguments()))
        members = list((pattern_of(declaration) or declaration).get_children())
        constructors = [m for m in members if m.kind == Kind.CONSTRUCTOR]
        copying = [c for c in constructors if c.is_copy_constructor()]
        if any(c.is_deleted_method() or c.access_specifier != PUBLIC for c in copying):
            return False
        if copying:
            return True
        if any(c.is_move_constructor() for c in constructors):
            return False
        return all(self.is_copyable(m.type) for m in members if m.kind in (Kind.FIELD_DECL, Kind.CXX_BASE_SPECIFIER))


class ClassReader:
    """Reads the members of one class. Those of bases that are class templates count as its own."""

    def __init__(self, headers, cursor):
        self.headers = headers
        self.cursor = cursor
        self.result = headers.start(cursor)
        self.properties = {}
        self.setters = {}

    def read(self):
        result = self.result
        result.is_copyable = self.headers.is_copyable(self.cursor.type)
        self._read_members(self.cursor, {}, {})
        for name, (getter, is_saved) in self.properties.items():
            result.fields.append(Field(name=name, getter=getter, setter=self.setters.pop(name, None),
                                       is_static=getter.is_static, is_saved=is_saved))
        # A template beside a method of its name is the same for C++ only.
        names = {method.name for method in result.methods}
        result.unreadable = [line for line in result.unreadable if line.removesuffix(': a template') not in names]
        return result

    def _read_members(self, cursor, template_arguments, argument_types):
        for base in public_bases(cursor):
            self._read_base(base, template_arguments, argument_types)
        property_names = {m.spelling: table_name(m) for m in cursor.get_children()
                          if m.kind == Kind.CXX_METHOD and 'property' in marks(m)}
        for member in cursor.get_children():
            if member.access_specifier != PUBLIC or 'hidden' in marks(member):
                continue
            try:
                self._read_member(member, template_arguments, property_names)
            except Unreadable as reason:
                name = 'a part' if member.is_anonymous() else table_name(member)
                self.result.unreadable.append(f'{name}: {reason}')

    def _read_base(self, base, template_arguments, argument_types):
        type = base.type.get_canonical()
        type = argument_types.get(type.spelling, type)  # a template may derive from what it is given
        declaration = type.get_declaration()
        template = pattern_of(declaration) or (declaration if declaration.kind == Kind.CLASS_TEMPLATE else None)
        if template is None:
            self.result.bases.append(type.spelling)
            return
        types = {f'type-parameter-0-{i}': type.get_template_argument_type(i).get_canonical()
                 for i in range(type.get_num_template_arguments())}
        own = {name: self._spell(argument, template_arguments) for name, argument in types.items()}
        self._read_members(template, own, types)

    def _read_member(self, member, template_arguments, property_names):
        if member.kind == Kind.FIELD_DECL:
            self._read_field(member)
        elif member.kind == Kind.VAR_DECL:
            self._read_static_field(member)
        elif member.kind == Kind.CXX_METHOD:
            self._read_method(member, template_arguments, property_names)
        elif member.kind == Kind.CONSTRUCTOR:
            self._read_constructor(member, template_arguments)
        elif member.kind in (Kind.UNION_DECL, Kind.STRUCT_DECL) and member.is_anonymous():
            raise Unreadable('has no name')
        elif member.kind == Kind.FUNCTION_TEMPLATE and not member.spelling.startswith(('operator', self.cursor.spelling)):
            raise Unreadable('a template')

    def _read_field(self, member):
        if not member.spelling or member.is_anonymous():
            raise Unreadable('has no name')
        if member.is_bitfield():
            raise Unreadable('a bit field')
        if member.type.get_canonical().kind in (TypeKind.LVALUEREFERENCE, TypeKind.RVALUEREFERENCE):
            raise Unreadable('a reference')
        self._check(member.type, by_value=True)
        self.result.fields.append(Field(name=table_name(member), member=member.spelling,
                                        is_saved='unsaved' not in marks(member)))

    def _read_static_field(self, member):
        if member.tls_kind != ci.TLSKind.NONE:
            raise Unreadable('one for each thread')
        self._check(member.type, by_value=True)
        type = member.type.get_canonical()
        is_constant = type.is_const_qualified() and type.kind not in (TypeKind.RECORD, TypeKind.CONSTANTARRAY)
        self.result.fields.append(Field(name=table_name(member), member=member.spelling, is_static=True,
                                        is_constant=is_constant, is_saved=False))

    def _read_method(self, member, template_arguments, property_names):
        name = table_name(member)
        if member.is_deleted_method():
            return
        if member.spelling.startswith('operator'):
            if member.spelling != 'operator[]':
                return
            name = '[]'
        method = Method(name=name, call=member.spelling, result='', parameters=[], is_static=member.is_static_method(),
                        is_extension='extension' in marks(member))
        method.parameters = self._parameters(member, template_arguments)
        if method.parameters and method.parameters[-1].type == 'zarn::CancellationToken':
            method.has_token = not method.parameters.pop().has_default
        self._check(member.result_type, by_value=True)
        method.result = self._spell(member.result_type, template_arguments)
        if 'property' in marks(member):
            self.properties[name] = (method, 'saved' in marks(member))
            return
        if member.is_virtual_method() and overrides_property(self.cursor, member.spelling):
            return  # which the table has from the base
        if len(method.parameters) == 1 and not is_named(member) and (written := property_set_by(name, property_names)):
            self.setters[property_names[written]] = method
        if self._is_inherited(member):
            return
        self.result.methods.append(method)
        if name == '[]' and self._is_writable(member.result_type):
            value = Parameter(method.result.removesuffix('&').strip(), False)
            self.result.methods.append(Method(name='[]=', call='operator[]', result='void',
                                              parameters=[*method.parameters, value]))

    def _is_inherited(self, member):
        """Whether the table has it from a base: a call there reaches the override. Overloads stay together."""
        if not member.is_virtual_method():
            return False
        overloads = [m for m in self.cursor.get_children() if m.kind == Kind.CXX_METHOD and m.spelling == member.spelling]
        return len(overloads) == 1 and any(self._has_method(base, member) for base in public_bases(self.cursor))

    def _has_method(self, base, wanted):
        declaration = base.type.get_canonical().get_declaration()
        if self.headers.header_of(declaration) not in self.headers.headers or pattern_of(declaration):
            return False
        if any('hidden' in marks(scope) or scope.access_specifier not in VISIBLE for scope in scopes(declaration)):
            return False
        for method in declaration.get_children():
            if method.kind == Kind.CXX_METHOD and method.spelling == wanted.spelling:
                return (method.access_specifier == PUBLIC and 'hidden' not in marks(method) and signature(method) == signature(wanted))
        return any(self._has_method(further, wanted) for further in public_bases(declaration))

    def _read_constructor(self, member, template_arguments):
        if member.is_copy_constructor() or member.is_move_constructor() or member.is_deleted_method():
            return
        if self.cursor.is_abstract_record() or member.semantic_parent != self.cursor:
            return
        parameters = self._parameters(member, template_arguments)
        self.result.constructors.append(Method(name='constructor', call='', result='', parameters=parameters, is_static=True))

    def _parameters(self, member, template_arguments):
        if member.type.kind == TypeKind.FUNCTIONPROTO and member.type.is_function_variadic():
            raise Unreadable('takes any number of arguments')
        result = []
        for parameter, type in zip(member.get_arguments(), member.type.get_canonical().argument_types()):
            self._check(type, by_value=True)
            self._check_copies(type)
            result.append(Parameter(self._spell(type, template_arguments), has_default(parameter)))
        return result

    @staticmethod
    def _is_writable(type):
        type = type.get_canonical()
        return type.kind == TypeKind.LVALUEREFERENCE and not type.get_pointee().is_const_qualified()

    def _check_copies(self, type):
        type = type.get_canonical()
        if type.kind == TypeKind.RECORD and not self.headers.is_copyable(type):
            raise Unreadable(f'takes {type.spelling} by value')

    def _check(self, type, by_value):
        """Raises when a type has no conversion, or when the generated source could not even name it."""
        type = type.get_canonical()
        if type.kind in (TypeKind.LVALUEREFERENCE, TypeKind.POINTER):
            if type.get_pointee().kind == TypeKind.CONSTANTARRAY:
                raise Unreadable('takes an array by reference')
            self._check(type.get_pointee(), by_value=False)
        elif type.kind == TypeKind.RVALUEREFERENCE:
            self._check(type.get_pointee(), by_value=True)
        elif type.kind == TypeKind.CONSTANTARRAY:
            self._check(type.element_type, by_value)
        elif type.kind == TypeKind.FUNCTIONPROTO:
            for part in [type.get_result(), *type.argument_types()]:
                self._check(part, by_value=True)
        elif type.kind in (TypeKind.RECORD, TypeKind.ENUM):
            self._check_declared(type, by_value)

    def _check_declared(self, type, by_value):
        declaration = type.get_declaration()
        if any(scope.access_specifier not in VISIBLE for scope in scopes(declaration)):
            raise Unreadable(f'{type.spelling} is not public')
        name = declaration.spelling
        if name in TEXTS | POLICIES or type.spelling == 'std::span<const zarn::Any>':
            return
        is_template = type.get_num_template_arguments() >= 0
        if name in POINTERS | CONTAINERS and is_template:
            for i in range(type.get_num_template_arguments()):
                argument = type.get_template_argument_type(i)
                if argument.kind != TypeKind.INVALID:
                    self._check(argument, by_value=name in CONTAINERS)
            return
        if is_template or self.headers.header_of(declaration) is None:
            raise Unreadable(f'no conversion for {type.spelling}')
        if by_value and type.kind == TypeKind.RECORD:
            definition = declaration.get_definition()
            if definition is None:
                raise Unreadable(f'{type.spelling} is only declared')
            if self.headers.header_of(definition):
                self.result.needs.add(self.headers.header_of(definition))

    @staticmethod
    def _spell(type, template_arguments):
        type = type.get_canonical()
        text = type.spelling
        if 'type-parameter' in text:
            for template in templates_in(type):
                text = re.sub(rf'(?<![\w:]){template.spelling}<', qualified_name(template) + '<', text)
        for parameter, argument in template_arguments.items():
            text = text.replace(parameter, argument)
        if 'type-parameter' in text:
            raise Unreadable(f'no conversion for {text}')
        return text


def signature(method):
    """What callers see of a method."""
    return method.type.get_canonical().spelling, table_name(method), [has_default(p) for p in method.get_arguments()]


def has_default(parameter):
    return (any(child.kind.is_expression() for child in parameter.get_children())
            and '=' in [token.spelling for token in parameter.get_tokens()])
