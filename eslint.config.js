/*
 * Checks scripts, Angular classes and templates with the recommended rule sets, and adds the
 * project's own limits on who may use the store, browser storage, dialogs, the bag and raw
 * failures. The constants at the top describe forbidden patterns and the advice shown for them.
 * The list at the end ties them to files. Its order matters: where two blocks set the same rule
 * for a file, the later one replaces the options of the earlier and doesn't add to them.
 */
import js from '@eslint/js';
import angular from 'angular-eslint';
import prettier from 'eslint-config-prettier';
import ts from 'typescript-eslint';

/** The interface kit is imported part by part: its barrel would put every part into the first download. */
const noBarrel = { name: '@ionic/angular', message: 'Import the part by its own path.', allowTypeImports: true };
/**
 * Lifted for core/state, the app's configuration and the specs by a later block, which has to name
 * the barrel again because its list replaces this one.
 */
const stateOnly = { name: '@ngrx/store', message: 'Only core/state speaks to the store.' };
const storageMessage = 'Use core/util/browser-storage: the browser may refuse, and some keys leave with the guest.';
/**
 * Catches `create` on anything whose expression contains the name modalController in either case,
 * so both this.modalController.create and a local variable are found. A controller under another
 * name is not.
 */
const dialogs = {
  selector: 'MemberExpression[property.name="create"]:has(Identifier[name=/^modalController$/i])',
  message: 'Open dialogs with DialogOpener: it knows about a second press, Back and sign-out.',
};
/**
 * Matches `await import('./some-component')`, by the ending of the path. An import whose promise
 * is handed on without await passes.
 */
const lateDialog = {
  selector: 'AwaitExpression > ImportExpression[source.value=/-component$/]',
  message: "Wait for a dialog's script with dialogScript: the guest may press Back meanwhile.",
};
/**
 * Refused twice below: as a bare global name, and as a property of any object, so that
 * window.localStorage is no way round.
 */
const storages = ['localStorage', 'sessionStorage'];
/**
 * Looks for the action's name anywhere inside the dispatch call, so one chosen by a condition is
 * found as well. A name held in a constant is no literal and isn't seen.
 */
const basketByHand = {
  selector: "CallExpression[callee.property.name='dispatch'] Literal[value=/^(SET_BASKET|BASKET_TRANSFER)$/]",
  message: 'The bag has one way in: BasketChanges.',
};

/** A rule of its own for each pattern, so that each can hold for other files. */
const refuse = (selector, message) => ({
  // ESLint takes the selector as the key of a visitor and calls the function for each node that
  // matches.
  create: (context) => ({ [selector]: (node) => context.report({ node, message }) }),
});
/**
 * The first rule reports a template with a single slash right before an inserted value, such as
 * `/orders/${id}`. A tagged template passes, which is how apiPath is used, and so does a double
 * slash, as after a scheme. In the pattern a slash is written \x2f, because a plain one would end
 * the expression within the selector. The other two go by names: a bag method called through
 * oloOrderingService, and message or status read from a variable called failure, error or err.
 */
const own = {
  rules: {
    'no-bare-id-in-path': refuse(
      ':not(TaggedTemplateExpression) > TemplateLiteral > TemplateElement[tail=false][value.raw=/(^|[^\\x2f])\\x2f$/]',
      'Build the address with apiPath, which keeps an id within its segment.',
    ),
    'no-bag-by-hand': refuse(
      'CallExpression > MemberExpression[property.name=/^(createBasket|createBasketFromOrder|transfer|modifyOrder)$/]:has(Identifier[name="oloOrderingService"])',
      'Begin, move or replace a bag through BagReplacement, which asks before food is given up.',
    ),
    'no-failure-by-hand': refuse(
      'MemberExpression[object.name=/^(failure|error|err)$/][property.name=/^(message|status)$/]',
      'Read a failure with core/util/failures.ts.',
    ),
  },
};

/**
 * The first entry has nothing but `ignores`, which takes those folders out of every block; beside
 * `files`, the same key narrows only its own block. Blocks that need types name a tsconfig. The
 * project's rules come in separate blocks so that each can have its own exceptions, such as the
 * three basket files that may handle a bag directly.
 */
export default ts.config(
  { ignores: ['dist/', 'android/', 'ios/', '.angular/', '.cache/', 'node_modules/', 'src/assets/', 'sandbox/media/'] },
  {
    files: ['**/*.ts', '**/*.mjs', '**/*.js'],
    extends: [js.configs.recommended, ...ts.configs.recommended, prettier],
    rules: {
      'no-undef': 'off',
      'no-console': 'off',
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      '@typescript-eslint/no-explicit-any': 'error', // what comes from outside is `unknown` until it is read
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', caughtErrors: 'all' }],
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'separate-type-imports' }],
    },
  },
  { files: ['**/*.spec.ts'], rules: { '@typescript-eslint/no-explicit-any': 'off' } },
  {
    files: ['src/**/*.ts'],
    extends: [...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      'no-console': 'error', // the logger decides what is written
      'no-empty': ['error', { allowEmptyCatch: false }],
      '@typescript-eslint/no-restricted-imports': ['error', { paths: [noBarrel, stateOnly] }],
      '@angular-eslint/component-class-suffix': 'off', // names such as AppStateActions' pages are fixed by their element
      '@angular-eslint/directive-class-suffix': 'off',
      '@angular-eslint/directive-selector': 'off',
      '@angular-eslint/component-selector': 'off',
      '@angular-eslint/no-input-rename': 'off',
    },
  },
  {
    files: ['src/app/core/state/**/*.ts', 'src/app/shell/start/app-config.ts', 'src/**/*.spec.ts'],
    rules: { '@typescript-eslint/no-restricted-imports': ['error', { paths: [noBarrel] }] },
  },
  {
    files: ['src/app/core/util/logger-service.ts', 'src/main.ts', 'src/**/*.spec.ts'],
    rules: { 'no-console': 'off' },
  },
  {
    files: ['src/app/**/*.ts', 'src/main.ts'],
    ignores: ['**/*.spec.ts'],
    rules: {
      'no-restricted-syntax': ['error', dialogs, lateDialog, basketByHand],
      'no-restricted-globals': ['error', ...storages.map((name) => ({ name, message: storageMessage }))],
      'no-restricted-properties': ['error', ...storages.map((property) => ({ property, message: storageMessage }))],
    },
  },
  {
    files: ['src/app/**/*.ts'],
    ignores: ['**/*.spec.ts'],
    languageOptions: { parserOptions: { project: './tsconfig.app.json' } },
    rules: { '@typescript-eslint/no-floating-promises': 'error', '@typescript-eslint/no-deprecated': 'error' },
  },
  {
    files: ['src/app/api/**/*.ts', 'src/app/**/*-api-service.ts', 'src/app/core/services/vendors/radar-web.ts'],
    ignores: ['**/*.spec.ts'],
    plugins: { own },
    rules: { 'own/no-bare-id-in-path': 'error' },
  },
  {
    files: ['src/app/**/*.ts'],
    ignores: ['**/*.spec.ts', '**/util/failures.ts', '**/request/api-error.ts', '**/analytics/**', '**/map/**'], // these only log
    plugins: { own },
    rules: { 'own/no-failure-by-hand': 'error' },
  },
  {
    files: ['src/app/**/*.ts'],
    ignores: ['**/*.spec.ts', '**/actions/basket/{bag-replacement,basket-transfer,basket-renewal}.ts'],
    plugins: { own },
    rules: { 'own/no-bag-by-hand': 'error' },
  },
  {
    files: ['src/**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
    rules: { '@angular-eslint/template/no-any': 'error' },
  },
);
