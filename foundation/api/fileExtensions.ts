/**
 * Turns lists of names, written as plain text, into the sets of extensions that files can be
 * checked against. The text is trimmed before the split, because the line breaks around a long
 * list would otherwise leave an empty name, and so the entry ".". Spaces and line breaks separate
 * names equally, so "jpg jpeg" becomes ".jpg" and ".jpeg".
 */
const extensions = (names: string): ReadonlySet<string> =>
  new Set(
    names
      .trim()
      .split(/\s+/)
      .map((name) => `.${name}`),
  );

/**
 * Entries have a leading dot and are in lower case, and a set compares exactly: ".jpg" is found,
 * but "jpg" and ".JPG" aren't.
 */
export const IMAGE_FILE_EXTENSIONS = extensions('jpg jpeg png gif bmp tiff svg webp');

/** The extensions of the files that the service can read as documents, in a chat or for an assistant. */
export const DOCUMENT_FILE_EXTENSIONS = extensions(`
  pdf txt log md css doc docx scss js php asp json xml html htm lock sh bat vbs ini conf cfg yml yaml crt key pem
  csr crl cer pfx p12 fish awk pas pl py rb ml mli mll mly pp pptx gpp java c cs cpp tcl lua r aspx xhtml jade hbs
  twig ejs svelte vue ts tsx jsx mjs php5 h hpp hxx inc stm ssi qq phtml pck mv u mb mbx rexx scpt abap ads aw cls
  cbl cob dpr dfm qml err frm f90 f95 f03 f08 f77 fort fpp ftn groovy hs i idl policy jsfl lsp m mf mrb mts nfm nsh
  p pot ppj prg pru psp pwi rpy sas scm scp sml spt ss t tex tpl uue w wev xjs xtext yps z80 zsh zshrc asc kts cfm
  cgi csc cshtml csproj dart desktop emacs erb ex form ftpquota gsp haml ino ipynb jinja jnlp jsp jws kt lasso lg
  litcoffee mak matlab menu mqsc msg nsi ocaml owl pd perl php4 php7 phps phpunit pl6 pm6 ps psm1 pyd pyt rbx rd rdf
  rmd robot rpyc rst s sass scala sed sgml shar sql ssjs st swift texi texinfo tsv ttl uhtml uri url vb vbhtml vct
  vcx vhd vhdl vim vtt xliff xqe xsf xsl yaml-e yaml-tml yaws yaws_priv yojson zhtml zk zpt adb asa asax ascx ashx
  asmx atom cdb classpath cjsx clj cljs cmd coffee cpd cr cr2 cson cxx dox eex eg elm es exs gd gg gradle properties
  gradleignore gradlew gvy hamlc hjson iced ijs j2 jade-lintrc jade-lintignore jinja2 jks jp jscsrc jshintrc jst csv
  xlsx xls
`);
