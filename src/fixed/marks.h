#pragma once

// Marks for the type table, which is made from the headers. The compiler sees nothing of them.
//
//   PROPERTY int Level() const;             scripts and authored data see a value `Level`; `SetLevel(v)`,
//   void SetLevel(int level);               if there is one, makes it writable (also that of `level()`)
//   HIDDEN void Rebuild();                  stays out of the table; also `class HIDDEN Cache`
//   int defaultValue NAMED("default");      has another name there
//   void SetHP(Fp hp) NAMED("SetHP");       a named function is never taken for the setter of a property
//   UNSAVED int frames;                     never written to authored data or settings
//   EXTENSION static void Tint(Image& image);   scripts also call it as image.Tint()
//   SAVED PROPERTY int Tier() const;        written there, though only fields are by default
#ifdef TYPEGEN
#define PROPERTY __attribute__((annotate("property")))
#define HIDDEN __attribute__((annotate("hidden")))
#define NAMED(text) __attribute__((annotate("named:" text)))
#define EXTENSION __attribute__((annotate("extension")))
#define SAVED __attribute__((annotate("saved")))
#define UNSAVED __attribute__((annotate("unsaved")))
#else
#define PROPERTY
#define HIDDEN
#define NAMED(text)
#define EXTENSION
#define SAVED
#define UNSAVED
#endif
