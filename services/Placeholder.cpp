// Holds the place of this library's first source file.
