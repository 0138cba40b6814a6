"""Writes the sources that put a room's types into the table."""

PREFACE = '''\
// Made by tools/typegen from the headers of {room}.
{includes}
#include "engine/core/type_entry.h"

#pragma clang diagnostic ignored "-Winvalid-offsetof"
#pragma clang diagnostic ignored "-Wdeprecated-declarations"

namespace {{
namespace entry = zarn::entry;
using zarn::Any;
using zarn::Arguments;
using zarn::Field;
'''

CLOSING = '''
constexpr const zarn::Type* all[] = {{{all}}};
[[maybe_unused]] const bool registered = (zarn::RegisterTypes(all), true);
}}  // namespace
'''


def source(room, classes):
    headers = sorted({c.header for c in classes} | {header for c in classes for header in c.needs})
    includes = '\n'.join(f'#include "{header}"' for header in headers)
    text = PREFACE.format(room=room, includes=includes)
    for number, c in enumerate(classes):
        text += ClassWriter(room, c, f't{number}').text()
    return text + CLOSING.format(all=', '.join(f'&t{number}' for number in range(len(classes)))) if classes else text + '}\n'


def quoted(text):
    return '"' + text.replace('\\', '\\\\').replace('"', '\\"') + '"'


def flag(value):
    return 'true' if value else 'false'


class ClassWriter:
    def __init__(self, room, type, id):
        self.room = room
        self.type = type
        self.id = id
        self.alias = 'C' + id.removeprefix('t')
        self.functions = []

    def text(self):
        type = self.type
        arrays = {
            'bases': ('zarn::Base', [f'entry::DerivedFrom<{self.alias}, ::{base}>()' for base in type.bases]),
            'fields': ('zarn::Field', [self._field(f) for f in type.fields]),
            'methods': ('zarn::Method', [self._method(m) for m in type.methods]),
            'constructors': ('zarn::Method', [self._method(m) for m in type.constructors]),
            'enumerators': ('zarn::Enumerator', [f'{{{quoted(name)}, static_cast<int64_t>({self.alias}::{member})}}'
                                                 for name, member in type.enumerators]),
            'unreadable': ('std::string_view', [quoted(line) for line in type.unreadable]),
        }
        lines = [f'\nusing {self.alias} = ::{type.cpp};', *self.functions]
        for name, (element, items) in arrays.items():
            if items:
                lines.append(f'constexpr {element} {self.id}_{name}[] = {{\n  ' + ',\n  '.join(items) + '};')
        lines.append(f'constinit const zarn::Type {self.id}{{')
        lines.append(f'  .fullName = {quoted(type.name)}, .room = {quoted(self.room)}, .kind = entry::KindOf<{self.alias}>(),')
        lines.append(f'  .slot = &zarn::TypeSlot<{self.alias}>::type, .info = &typeid({self.alias}),')
        lines += [f'  .{name} = {self.id}_{name},' for name, (_, items) in arrays.items() if items]
        if not type.is_enum:
            lines.append(f'  .operations = entry::OperationsOf<{self.alias}, {flag(type.is_copyable)}>(),')
        lines.append('};')
        return '\n'.join(lines) + '\n'

    def _function(self, result, parameters, body):
        name = f'{self.id}_{len(self.functions)}'
        self.functions.append(f'{result} {name}({parameters}) {{ {body} }}')
        return '&' + name

    def _target(self, call, is_static):
        return f'{self.alias}::{call}' if is_static else f'static_cast<{self.alias}*>(self)->{call}'

    def _field(self, field):
        name = quoted(field.name)
        if field.getter is not None:
            return self._property(field)
        member = f'{self.alias}::{field.member}'
        if field.is_constant:
            # Read as a number, so that it needs no definition.
            getter = self._function('Any', 'const Field&, void*', f'return zarn::ToAny(std::remove_cv_t<decltype({member})>({member}));')
            return f'entry::Property<decltype({member})>({name}, {getter}, nullptr, true, false)'
        if field.is_static:
            return f'entry::StaticField({name}, &{member})'
        return f'entry::InstanceField<decltype({member})>({name}, offsetof({self.alias}, {field.member}), {flag(field.is_saved)})'

    def _property(self, field):
        getter = self._function('Any', 'const Field&, [[maybe_unused]] void* self',
                                f'return zarn::ToAny({self._target(field.getter.call, field.is_static)}());')
        setter = 'nullptr'
        if field.setter is not None:
            value = f'zarn::FromAny<{field.setter.parameters[0].type}>(value)'
            setter = self._function('void', 'const Field&, [[maybe_unused]] void* self, const Any& value',
                                    f'{self._target(field.setter.call, field.setter.is_static)}({value});')
        return (f'entry::Property<{field.getter.result}>({quoted(field.name)}, {getter}, {setter}, '
                f'{flag(field.is_static)}, {flag(field.is_saved)})')

    def _method(self, method):
        types = [p.type for p in method.parameters]
        required = len(types)
        while required and method.parameters[required - 1].has_default:
            required -= 1
        body = ' '.join(self._call(method, count, is_last=count == len(types)) for count in range(required, len(types) + 1))
        call = self._function('Any', '[[maybe_unused]] void* self, [[maybe_unused]] Arguments& a', body)
        result = f'entry::Result<{method.result}>()' if method.result else 'nullptr'
        return (f'{{{quoted(method.name)}, entry::parameters<{", ".join(types)}>, {result}, {required}, {call}, '
                f'{flag(method.is_static)}, {flag(method.is_extension)}}}')

    def _call(self, method, count, is_last):
        arguments = ', '.join([f'a.As<{p.type}>({i})' for i, p in enumerate(method.parameters[:count])] +
                              ['zarn::CancellationToken()'] * method.has_token)
        if not method.call:
            statement = f'return entry::Constructed(new {self.alias}({arguments}));'
        elif method.name == '[]=':
            *keys, value = [f'a.As<{p.type}>({i})' for i, p in enumerate(method.parameters)]
            statement = f'(*static_cast<{self.alias}*>(self))[{", ".join(keys)}] = {value}; return a.Return();'
        else:
            call = f'{self._target(method.call, method.is_static)}({arguments})'
            statement = f'{call}; return a.Return();' if method.result == 'void' else f'return a.Return({call});'
        return statement if is_last else f'if (a.Count() <= {count}) {{ {statement} }}'
